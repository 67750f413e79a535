// Films the evening behind the sign-in panel: node evening.mjs WORK OUT
//
// WORK gets evening_VARIANT.png, from which `desk.py` sinks to the desk; OUT the posters and films.

import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chromium } from '@playwright/test'
import { findChromium } from '../chromium.mjs'

const [work, out] = process.argv.slice(2)
const [rate, seconds] = [24, 8]
// As large as the evening is laid out, and how much finer it is drawn.
const variants = {
  phone: { width: 390, height: 844, fineness: 1080 / 390, size: '1080:2338' },
  tablet: { width: 800, height: 1067, fineness: 1.5, size: '1200:1600' },
  landscape: { width: 1280, height: 720, fineness: 1.25, size: '1600:900' },
}

async function ffmpeg(input, ...options) {
  const maker = spawn('ffmpeg', ['-v', 'error', '-y', ...options], { stdio: ['pipe', 'inherit', 'inherit'] })
  const end = once(maker, 'exit')
  for await (const picture of input) if (!maker.stdin.write(picture)) await once(maker.stdin, 'drain')
  maker.stdin.end()
  if ((await end)[0] !== 0) throw new Error(`ffmpeg could not make ${options.at(-1)}`)
}

const browser = await chromium.launch({ executablePath: findChromium() })
for (const [name, { width, height, fineness, size }] of Object.entries(variants)) {
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: fineness })
  await page.goto(new URL('evening.html', import.meta.url).href)
  const picture = async (time) => {
    await page.evaluate((it) => window.showAt(it), time)
    return page.screenshot()
  }
  async function* film() {
    for (let frame = 0; frame < rate * seconds; frame++) yield await picture(frame / rate)
  }
  const first = [await picture(0)]
  const fit = `scale=${size}`
  await ffmpeg(first, '-f', 'image2pipe', '-i', '-', '-vf', fit, `${work}/evening_${name}.png`)
  await ffmpeg(first, '-f', 'image2pipe', '-i', '-', '-vf', fit, '-q:v', '3', `${out}/login_scene_${name}.jpg`)
  const colours = `scale=iw*2/3:ih*2/3:out_color_matrix=bt709:out_range=tv,scale=trunc(iw/2)*2:trunc(ih/2)*2,format=yuv420p`
  const tags = ['-colorspace', 'bt709', '-color_primaries', 'bt709', '-color_trc', 'bt709', '-color_range', 'tv']
  const code = ['-c:v', 'libx264', '-preset', 'slow', '-crf', '22', '-threads', '2', ...tags, '-movflags', '+faststart']
  const source = ['-f', 'image2pipe', '-framerate', `${rate}`, '-i', '-']
  await ffmpeg(film(), ...source, '-vf', colours, ...code, `${out}/login_scene_${name}.mp4`)
  await page.close()
}
await browser.close()
