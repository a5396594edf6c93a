import { basename } from "node:path"

/** What one of the three systems runs, installs or follows when it is asked to open it. */
const EXTENSIONS = new Set(
  [
    // Windows: programs, installers, scripts, shortcuts, and settings that carry a command
    "exe com bat cmd pif scr cpl msc gadget",
    "msi msp mst msu msix msixbundle appx appxbundle appinstaller application appref-ms vsto ppkg xbap diagcab",
    "vb vbe vbs js jse ws wsf wsh wsc sct hta ps1 psm1 psd1 ps1xml psc1 cdxml msh msh1 msh2 shb shs",
    "lnk url scf website library-ms search-ms searchconnector-ms settingcontent-ms reg inf ins isp job chm hlp xll",
    // macOS
    "app command tool terminal workflow action scpt scptd applescript osax pkg mpkg prefpane mobileconfig",
    "webloc inetloc fileloc afploc ftploc mailloc",
    // Linux
    "desktop run bin out elf appimage deb rpm snap flatpak flatpakref flatpakrepo",
    // Everywhere
    "sh bash zsh fish csh ksh py pyc pyo pyw pyz pyzw pl rb php lua tcl jar jnlp mjs cjs",
  ].flatMap((family) => family.split(" ")),
)

/** Whether asking the system to open this file could run it; `mode` is the file's, as the system gives it. */
export function isExecutable(path: string, mode: number): boolean {
  // Windows opens "Plan.bat." as "Plan.bat".
  const name = basename(path).replace(/[. ]+$/, "")
  // What follows the last dot of "perl5.30" is no extension: macOS runs such a file by its permission alone.
  const extension = /.\.([^.]*[a-z][^.]*)$/i.exec(name)?.[1]
  return extension ? EXTENSIONS.has(extension.toLowerCase()) : (mode & 0o111) !== 0
}
