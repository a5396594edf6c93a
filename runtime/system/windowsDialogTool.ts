/*
 * Shows a question through a PowerShell script that builds Windows Forms dialogs, and reads the
 * answer from what the script prints. The script is the shared preparation followed by the part
 * for the kind of question; the preparation must come first, since it loads the assemblies and
 * creates the `$owner` window that the dialogs are opened with. The question's texts travel apart
 * from the script, in environment variables.
 */
import { printedAnswer, type DialogTool, type Question } from "./dialogs.ts"
import { powerShell } from "./runProgram.ts"

export const windowsDialogTool: DialogTool = {
  // A title with quotes or a `$` can't change the script, as it is only ever the value of a
  // variable. Button labels share one variable, one per line, and the message script splits them
  // again; a label holding a line break would become two buttons.
  ask: (question) =>
    powerShell([PREPARATION, script(question)].join("; "), {
      ORVEL_TITLE: question.title,
      ORVEL_TEXT: question.kind === "message" ? question.text : "",
      ORVEL_NAME: question.kind === "saveFile" ? question.fileName : "",
      ORVEL_BUTTONS: question.kind === "message" ? question.buttons.join("\n") : "",
    }),
  // Giving up also ends with code 0: the script then prints nothing or an empty line, which
  // `printedAnswer` turns into null.
  read: ({ exitCode, output }) => (exitCode === 0 ? printedAnswer(output) : null),
}

/**
 * Dialogs belong to an invisible window kept in front: without it they would open behind the application. It is shown
 * first because the system hides the first window of a program started without a console.
 */
const PREPARATION = [
  "Add-Type -AssemblyName System.Windows.Forms, System.Drawing",
  "[Windows.Forms.Application]::EnableVisualStyles()",
  "$owner = New-Object Windows.Forms.Form -Property @{ TopMost = $true; ShowInTaskbar = $false; Opacity = 0 }",
  "$owner.Show()",
].join("; ")

/**
 * The pieces are joined with `; ` into a single command, so each must be a whole statement or
 * several. The path is printed only when the dialog returns `OK`.
 */
function script(question: Question): string {
  switch (question.kind) {
    case "saveFile":
      return [
        "$dialog = New-Object Windows.Forms.SaveFileDialog -Property @{ Title = $env:ORVEL_TITLE; FileName = $env:ORVEL_NAME; Filter = 'Tous les fichiers|*.*' }",
        "if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.FileName }",
      ].join("; ")
    case "selectFolder":
      return [
        "$dialog = New-Object Windows.Forms.FolderBrowserDialog -Property @{ Description = $env:ORVEL_TITLE; ShowNewFolderButton = $true }",
        "if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.SelectedPath }",
      ].join("; ")
    // The clicked button leaves its label in the form's `Tag`, which is printed last. Closing the
    // form by other means leaves `Tag` unset.
    case "message":
      return MESSAGE_SCRIPT
  }
}

/** The system's own message box has no buttons of one's choice. */
const MESSAGE_SCRIPT = [
  "$form = New-Object Windows.Forms.Form -Property @{ Text = $env:ORVEL_TITLE; TopMost = $true; StartPosition = 'CenterScreen'; FormBorderStyle = 'FixedDialog'; MaximizeBox = $false; MinimizeBox = $false; AutoSize = $true; AutoSizeMode = 'GrowAndShrink'; Font = [Drawing.SystemFonts]::MessageBoxFont }",
  "$rows = New-Object Windows.Forms.FlowLayoutPanel -Property @{ FlowDirection = 'TopDown'; AutoSize = $true; Padding = 16 }",
  "$text = New-Object Windows.Forms.Label -Property @{ Text = $env:ORVEL_TEXT; AutoSize = $true; MaximumSize = (New-Object Drawing.Size 460, 0) }",
  "$buttons = New-Object Windows.Forms.FlowLayoutPanel -Property @{ AutoSize = $true; Anchor = 'Right' }",
  '$env:ORVEL_BUTTONS -split "`n" | ForEach-Object { $button = New-Object Windows.Forms.Button -Property @{ Text = $_; AutoSize = $true }; $button.Add_Click({ $form.Tag = $this.Text; $form.Close() }); $buttons.Controls.Add($button) }',
  "$rows.Controls.Add($text); $rows.Controls.Add($buttons); $form.Controls.Add($rows)",
  "[void]$form.ShowDialog($owner); $form.Tag",
].join("; ")
