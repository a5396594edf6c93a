import { mkdtempSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { onTestFinished } from "vitest"
import { findProgram } from "#tools/systemPackages.ts"
import type { Surroundings } from "./mailWorkstation.ts"

const PROGRAMS = ["dbus-run-session", "gnome-keyring-daemon"]

/** A bus on which only what the test starts can be met: no service of this machine comes by itself. */
const BUS = `<!DOCTYPE busconfig PUBLIC "-//freedesktop//DTD D-Bus Bus Configuration 1.0//EN"
 "http://www.freedesktop.org/standards/dbus/1.0/busconfig.dtd">
<busconfig>
  <type>session</type>
  <listen>unix:tmpdir=/tmp</listen>
  <policy context="default">
    <allow send_destination="*" eavesdrop="true"/>
    <allow eavesdrop="true"/>
    <allow own="*"/>
  </policy>
</busconfig>
`

/** What this machine lacks for such a session. */
export function missingForKeyring(): string[] {
  return PROGRAMS.filter((program) => !findProgram([program]))
}

/** A session with a real keyring, which only its first password opens. Nobody is there to type another one. */
export function keyringOpenedWith(password: string): Surroundings {
  const folder = mkdtempSync(join(tmpdir(), "orvel-bus-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const configuration = join(folder, "bus.conf")
  writeFileSync(configuration, BUS)
  const unlock = `printf ${password} | gnome-keyring-daemon --unlock --components=secrets; exec "$@"`
  return {
    command: ["dbus-run-session", `--config-file=${configuration}`, "--", "sh", "-c", unlock, "sh"],
    environment: { DISPLAY: "", WAYLAND_DISPLAY: "" },
  }
}
