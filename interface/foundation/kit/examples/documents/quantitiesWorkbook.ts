/*
 * Generates a workbook of three sheets with the same figures, one per building name.
 * `buildingSheet` repeats the nine works over 620 rows, spreads quantities over 24 month columns,
 * then sets number formats cell by cell.
 */
import { utils, write } from "@e965/xlsx"

const WORKS = [
  ["Installation de chantier", "ens", 1, 18_500],
  ["Terrassement en pleine masse", "m³", 2140, 14.8],
  ["Béton armé des fondations, C30/37", "m³", 386.5, 212],
  ["Voiles béton, épaisseur 18 cm", "m²", 3120, 86.4],
  ["Plancher dalle pleine, épaisseur 20 cm", "m²", 4260, 92.75],
  ["Acier HA, fourni et posé", "kg", 68_400, 1.92],
  ["Enduit de façade, finition grattée", "m²", 2875, 38.6],
  ["Menuiseries aluminium à rupture de pont thermique", "u", 164, 742.3],
  ["Garde-corps des balcons", "ml", 318, 186],
] as const

/** Quantities by month over two years: 30 columns, a sheet a building. */
export function quantitiesWorkbook(): Blob {
  const workbook = utils.book_new()
  for (const building of ["Bâtiment A", "Bâtiment B", "Parking et abords"])
    utils.book_append_sheet(workbook, buildingSheet(building), building)
  const bytes = write(workbook, { type: "array", bookType: "xlsx", compression: true }) as ArrayBuffer
  return new Blob([bytes])
}

function buildingSheet(building: string) {
  // `Date.UTC` carries months past 11 into the next years: 8 is September 2024, and 8 + 23 = 31 is
  // August 2026.
  const months = Array.from({ length: 24 }, (_, month) => new Date(Date.UTC(2024, 8 + month, 1)))
  const titles = ["N°", "Désignation", "Unité", "Quantité", "Prix unitaire", "Montant HT", ...months]
  // Index 10 takes the second work and gets the number 2.2.
  const rows = Array.from({ length: 620 }, (_, index) => {
    const [name, unit, quantity, price] = WORKS[index % WORKS.length]!
    // Index 0 fills months 0, 7, 14 and 21, a quarter of the quantity each; index 3 fills just 3,
    // 10 and 17.
    const shares = months.map((_, month) => (month % 7 === index % 7 ? quantity / 4 : null))
    return [
      `${1 + Math.floor(index / 9)}.${(index % 9) + 1}`,
      name,
      unit,
      quantity,
      price,
      quantity * price,
      ...shares,
    ]
  })
  const sheet = utils.aoa_to_sheet([[`DPGF — ${building}`], [], titles, ...rows], {
    cellDates: true,
    UTC: true,
    dateNF: "mmm yyyy",
  })
  const euros = '#,##0.00\\ "€"'
  // Title, blank row and headings take rows 0 to 2, so data starts at 3.
  for (let row = 3; row < rows.length + 3; row++) {
    for (const column of [4, 5]) sheet[utils.encode_cell({ r: row, c: column })].z = euros
    for (let column = 6; column < 30; column++) {
      // A null share creates no cell, hence the test before formatting.
      const cell = sheet[utils.encode_cell({ r: row, c: column })]
      if (cell) cell.z = "#,##0.0"
    }
  }
  return sheet
}
