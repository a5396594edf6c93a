const FORMULA_LANGUAGES = ["latex", "math", "tex"]
/** A whole document, which no formula is. */
const WHOLE_DOCUMENT = /\\documentclass|\\begin\{document\}|\\usepackage\b/

/** Whether a block of code is a formula to typeset. */
export function isFormula(language: string, text: string): boolean {
  return FORMULA_LANGUAGES.includes(language) && !WHOLE_DOCUMENT.test(text)
}
