/** A façade at dusk, drawn: a photograph would weigh on every copy of the sources. */
export function sitePhoto(): Promise<Blob> {
  const canvas = new OffscreenCanvas(1600, 1067)
  const context = canvas.getContext("2d")!
  // The gradient ends at 800; below that its last colour continues down to the ground.
  const sky = context.createLinearGradient(0, 0, 0, 800)
  sky.addColorStop(0, "#3c5a7a")
  sky.addColorStop(1, "#f2b37a")
  context.fillStyle = sky
  context.fillRect(0, 0, 1600, 1067)
  // Later fills cover earlier ones, so the order is sky, ground, façade, windows, crane.
  context.fillStyle = "#5d5348"
  context.fillRect(0, 880, 1600, 187)
  context.fillStyle = "#d8d2c6"
  context.fillRect(300, 260, 860, 640)
  for (let floor = 0; floor < 5; floor++)
    for (let bay = 0; bay < 8; bay++) {
      // A remainder of 0 picks the light colour: floor 1, bay 2 gives 5 % 5.
      context.fillStyle = (floor * 3 + bay) % 5 ? "#41505c" : "#ffd98f"
      context.fillRect(336 + bay * 102, 296 + floor * 120, 64, 78)
    }
  context.strokeStyle = "#e98a1d"
  context.lineWidth = 12
  context.beginPath()
  context.moveTo(1290, 900)
  context.lineTo(1290, 120)
  // A new `moveTo` keeps the mast and the jib unjoined within one stroke.
  context.moveTo(620, 190)
  context.lineTo(1470, 190)
  context.lineTo(1290, 120)
  context.lineTo(760, 190)
  context.stroke()
  return canvas.convertToBlob({ type: "image/jpeg", quality: 0.9 })
}
