// Makes the journey's film anew from the scene of the sea: node server/paths/media/film.mjs
// Needs the program ffmpeg.
import { execFileSync } from 'node:child_process'

const scene = new URL('../../../www/img/scenes/sea.svg', import.meta.url).pathname
const film = new URL('a-minute-by-the-water.mp4', import.meta.url).pathname
const seconds = 30
// Comes slowly nearer, like a boat.
const view = `scale=2400:2400,crop=2400:1350:0:500,zoompan=z='1+0.25*on/${seconds * 20}':x='iw*0.2*on/${seconds * 20}':y='ih*0.3*on/${seconds * 20}':d=${seconds * 20}:s=640x360:fps=20`
// Waves: soft noise that swells every nine seconds.
const waves = `anoisesrc=color=brown:duration=${seconds}:amplitude=0.5,lowpass=f=900,tremolo=f=0.11:d=0.8,afade=in:d=2,afade=out:st=${seconds - 3}:d=3`
execFileSync('ffmpeg', [
  ...['-v', 'error', '-y', '-i', scene, '-f', 'lavfi', '-i', waves, '-vf', view],
  ...['-c:v', 'libx264', '-pix_fmt', 'yuv420p', '-crf', '30', '-preset', 'slow', '-movflags', '+faststart'],
  ...['-c:a', 'aac', '-ac', '1', '-b:a', '40k', '-t', String(seconds), film],
])
