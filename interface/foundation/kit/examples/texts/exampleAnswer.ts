/** An answer of the assistant with all that a text can hold. */
export const EXAMPLE_ANSWER = `# Situation du lot 03, semaine 46

Le gros œuvre tient son planning, à **trois jours près**. Deux points demandent une décision avant la réunion de jeudi : la reprise du voile V12 et le devis de la réservation oubliée au R+2. Le détail est dans [le suivi financier](#/financier) et sur [le site du fabricant](https://www.exemple.fr/voiles).

## Ce qui reste à faire

1. Faire valider la reprise du voile par le bureau de contrôle
2. Demander à Bâti Sud un devis *détaillé*, avec le temps passé
3. Mettre à jour le [planning](#/planning) :
   - décaler la dalle haute du R+2
   - prévenir l’électricien

- [x] Constat contradictoire signé
- [x] Photographies classées
- [ ] Fiche technique du mortier \`MR-122\`

> La fissure ne menace pas l’ouvrage, mais l’étanchéité ne peut pas être posée avant la reprise.[^1]

## Les montants

| Poste | Marché | Avancement | Situation n° 9 |
| --- | ---: | ---: | ---: |
| Fondations | 118 400,00 € | 100 % | 0,00 € |
| Voiles et planchers | 241 951,00 € | 72 % | 38 712,16 € |
| Escaliers préfabriqués | 52 000,00 € | 40 % | 20 800,00 € |
| **Total** | **412 351,00 €** | **78 %** | **59 512,16 €** |

La retenue de garantie se calcule sur le montant TTC, soit $R = 0{,}05 \\times M_{TTC}$ :

$$
R = 0{,}05 \\times 59\\,512{,}16 \\times 1{,}20 = 3\\,570{,}73 \\text{ €}
$$

### Le circuit de validation

\`\`\`mermaid
flowchart LR
  A[Devis reçu] --> B{Conforme au marché ?}
  B -->|oui| C[Signature]
  B -->|non| D[Demande de précisions]
  D --> A
\`\`\`

### Pour le tableur

Cette fonction recalcule la situation à partir des avancements :

\`\`\`ts
interface Poste {
  marche: number
  avancement: number
}

/** Ce qui reste à payer sur ce mois, retenue déduite. */
export function situation(postes: Poste[], dejaPaye: number): number {
  const cumul = postes.reduce((total, { marche, avancement }) => total + marche * avancement, 0)
  return (cumul - dejaPaye) * 0.95
}
\`\`\`

\`\`\`diff
@@ Article 4.2 @@
- Le délai d’exécution est de 12 semaines.
+ Le délai d’exécution est de 14 semaines.
\`\`\`

![Le voile V12 après décoffrage](photos/voile%20V12.png)

![Notice du fabricant](https://images.exemple.fr/notice.jpg)

[^1]: Rapport du bureau de contrôle, 12 novembre, page 4.
`
