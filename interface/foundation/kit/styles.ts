import blocks from "./styles/blocks.css?raw"
import charts from "./styles/charts.css?raw"
import financialPage from "./styles/financialPage.css?raw"
import financialScreens from "./styles/financialScreens.css?raw"
import forms from "./styles/forms.css?raw"
import overlays from "./styles/overlays.css?raw"
import page from "./styles/page.css?raw"
import tables from "./styles/tables.css?raw"

/** The classes from which every module screen is composed; `ModulePage` draws them. */
export const financialKitStyles = [page, tables, blocks, forms, overlays, charts, financialScreens].join("\n")

/** What the financial page adds. */
export const financialPageStyles = financialPage
