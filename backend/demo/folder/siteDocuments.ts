/**
 * Holds the French texts of two documents of one fictional building site, kept as constants with
 * no dates to compute. The specification is one Markdown string, with headings, lists and a table,
 * which `writeDemoFolder` hands to `writeWord`; the soil study is a list of strings that it hands
 * to `writePdf`. The two texts and those of `siteFollowUp.ts` describe the same site, so a figure
 * changed here may have to change there too. For example, section 3.2 asks for upstands of 15 cm,
 * and the visit notes report 11 cm measured "pour 15 cm demandés".
 */
export const CCTP_ROOFING = `# CCTP – Lot 03 Charpente, couverture, étanchéité

Résidence Les Tilleuls – 14 rue des Tanneurs, 37000 Tours. Construction de 24 logements collectifs en R+3.

## 1. Généralités

### 1.1 Consistance des travaux

Le présent lot comprend la charpente en bois des combles, la couverture en ardoises naturelles, l’étanchéité des toitures-terrasses inaccessibles et du balcon filant, les descentes d’eaux pluviales et tous les accessoires nécessaires au parfait achèvement.

### 1.2 Documents de référence

- NF DTU 31.1 : charpente en bois
- NF DTU 40.11 : couverture en ardoises
- NF DTU 43.1 : étanchéité des toitures-terrasses avec éléments porteurs en maçonnerie

### 1.3 Délais et pénalités

Le délai d’exécution propre au lot est de 14 semaines à compter de l’ordre de service. Tout retard sur un jalon du calendrier détaillé entraîne une pénalité de 150 € HT par jour calendaire, sans mise en demeure préalable. L’absence non excusée à une réunion de chantier est pénalisée de 80 € HT.

## 2. Charpente

### 2.1 Bois

Bois résineux classé C24, traité classe d’emploi 2, taux d’humidité inférieur à 18 % à la pose. Les fermettes sont livrées avec leur note de calcul et leur plan de pose, remis au maître d’œuvre quatre semaines avant la fabrication.

## 3. Étanchéité

### 3.1 Complexe courant

| Couche | Produit | Épaisseur |
| --- | --- | --- |
| Pare-vapeur | Bitume élastomère avec voile de verre | 2,5 mm |
| Isolant | Polyuréthane, R ≥ 6,5 m².K/W | 140 mm |
| Étanchéité | Bicouche élastomère SBS, FIT F5 I5 T4 | 5,2 mm |
| Protection | Gravillons roulés 5/15 | 40 mm |

### 3.2 Relevés

Les relevés d’étanchéité auront une hauteur minimale de 15 cm au-dessus de la protection, engravures comprises. Au droit des seuils de portes-fenêtres du balcon filant, cette hauteur peut être ramenée à 5 cm avec un caniveau à grille continu. Les angles rentrants reçoivent une équerre de renfort de 25 cm de développé.

### 3.3 Essais

Une mise en eau de 48 heures est réalisée en présence du maître d’œuvre avant la pose de la protection. Le procès-verbal d’essai est joint au DOE.

## 4. Eaux pluviales

Les descentes sont en zinc naturel de diamètre 100 mm, avec dauphin en fonte de 2 m en partie basse. Chaque terrasse reçoit au moins deux entrées d’eaux pluviales et un trop-plein.
`

/**
 * Each entry becomes one page, so these three are numbered "1 / 3" to "3 / 3". `writePdf` does not
 * carry a long text over to a next page: an entry must fit below the title, about 42 lines of 16
 * points once wrapped. Blank lines separate the paragraphs and are kept by `writePdf`. The
 * characters must be ones that the standard Helvetica of pdf-lib can encode: "é" and "’" pass,
 * while the "≥" of the specification above would make the drawing throw.
 */
export const SOIL_REPORT = [
  `1. Mission

La présente étude fixe les dispositions de fondation de la Résidence Les Tilleuls, 14 rue des Tanneurs à Tours. Elle s’appuie sur quatre sondages pressiométriques descendus à 12 m et sur deux relevés piézométriques.

2. Nature des sols

De 0 à 1,20 m : remblais limoneux avec débris de briques.
De 1,20 à 4,50 m : alluvions sableuses de la Loire, peu compactes.
Au-delà de 4,50 m : craie altérée puis craie saine, très compacte.`,
  `3. Eau

La nappe a été relevée à 3,10 m de profondeur en période de hautes eaux. Le radier du parking sera cuvelé et les pompages de chantier seront déclarés. Le site est en zone inondable du PPRI Val de Tours, aléa faible.

4. Fondations

Les fondations seront des pieux forés à la tarière creuse, ancrés de 1,50 m au moins dans la craie saine. Contrainte de calcul en pointe : 2,4 MPa à l’ELS. Des semelles superficielles sont exclues en raison des tassements attendus dans les alluvions.`,
  `5. Avoisinants

Le mur mitoyen du 16 rue des Tanneurs est fondé à 0,80 m. Les terrassements à moins de 3 m de ce mur se feront par passes alternées de 2 m, après constat d’huissier. Une surveillance par cibles est demandée : seuil d’alerte 5 mm, seuil d’arrêt 10 mm.

6. Suites à donner

Une mission G4 de supervision géotechnique d’exécution accompagnera le lot Gros œuvre. Tout écart de plus de 50 cm sur le toit de la craie sera signalé au géotechnicien avant bétonnage.`,
]
