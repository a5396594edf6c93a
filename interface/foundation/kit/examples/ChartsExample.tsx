/**
 * Draws four cards of fixed markup: two SVG charts, two schedule tracks, and a group of share and
 * balance bars. It takes no props and keeps no state, and the coordinates and percentages are
 * written by hand rather than computed from amounts. The shapes carry class names and no colours
 * of their own, so their look rests on the page's style sheets. Within a card the numbers depend
 * on each other: moving one point, bar or marker means moving its neighbours and labels by hand
 * too.
 */
export function ChartsExample() {
  // SVG y grows downward, so a smaller y is a higher amount. The gap line stands at x=350, where
  // the real curve stops at y=92; the planned curve runs there from 78 to 52, halfway 65, hence
  // y1=65. In the second chart the steps chain: 80 high, plus 14, minus 24, leaves the last bar at
  // 70, and labels at 10 + index * 120 fall under the bars at 10, 130, 250 and 370. Both schedule
  // rows keep "now" at 52%, since they share one time scale.
  return (
    <div className="inner">
      <section className="card">
        <h2 className="card-t">Prévu et réel</h2>
        <svg viewBox="0 0 600 180" width="600" role="img" aria-label="Dépenses prévues et réelles">
          {[20, 70, 120].map((y) => (
            <line key={y} className="c-axe" x1="0" x2="600" y1={y} y2={y} />
          ))}
          <polyline className="c-prevu" points="0,150 100,132 200,104 300,78 400,52 500,34 600,24" />
          <polyline className="c-reel" points="0,150 100,138 200,118 300,98 350,92" />
          <line className="c-ecart" x1="350" x2="350" y1="65" y2="92" />
          {["janv.", "mars", "mai", "juil.", "sept.", "nov."].map((month, index) => (
            <text key={month} className="c-texte" x={index * 108} y="174">
              {month}
            </text>
          ))}
        </svg>
      </section>

      <section className="card">
        <h2 className="card-t">Du marché au décompte</h2>
        <svg viewBox="0 0 600 130" width="600" role="img" aria-label="Du marché au décompte">
          <rect className="wf-total" x="10" y="30" width="90" height="80" rx="3" />
          <rect className="wf-hausse" x="130" y="16" width="90" height="14" rx="3" />
          <rect className="wf-baisse" x="250" y="16" width="90" height="24" rx="3" />
          <rect className="wf-total" x="370" y="40" width="90" height="70" rx="3" />
          {["Marché", "Avenants", "Pénalités", "Décompte"].map((step, index) => (
            <text key={step} className="c-texte" x={10 + index * 120} y="126">
              {step}
            </text>
          ))}
        </svg>
      </section>

      <section className="card">
        <h2 className="card-t">Interventions</h2>
        <div className="g-ligne">
          <span>Raccordement au réseau électrique</span>
          <div className="g-piste">
            <span className="g-barre" style={{ left: "12%", width: "30%" }} />
            <span className="late" style={{ left: "46%" }} />
            <span className="now" style={{ left: "52%" }} />
          </div>
        </div>
        <div className="g-ligne">
          <span>Branchement d’eau potable</span>
          <div className="g-piste">
            <span className="g-barre" style={{ left: "40%", width: "38%" }} />
            <span className="jal" style={{ left: "80%" }} />
            <span className="now" style={{ left: "52%" }} />
          </div>
        </div>
      </section>

      <section className="card">
        <h2 className="card-t">Parts et soldes</h2>
        <div className="pipe">
          <span style={{ width: "46%" }} />
          <span style={{ width: "22%" }} />
          <span style={{ width: "12%" }} />
        </div>
        <div className="bal-ligne">
          <span>Volta Énergies</span>
          <div className="bal-piste">
            <span className="bal-neg" style={{ width: "22%" }} />
          </div>
          <span className="r">-1 240 €</span>
        </div>
        <div className="bal-ligne">
          <span>Thermi-Confort</span>
          <div className="bal-piste">
            <span className="bal-pos" style={{ width: "35%" }} />
          </div>
          <span className="r">1 980 €</span>
        </div>
      </section>
    </div>
  )
}
