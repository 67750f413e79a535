/*
 * Stands in for a font server, so that the font library can be tried without one. The library asks
 * for a catalogue first and then for single files, and one download function answers both, telling
 * them apart by the end of the address. The catalogue is built from the same bundled typeface that
 * a download returns.
 */
import sampleFace from 'dejavu-fonts-ttf/ttf/DejaVuSerif.ttf?url'
import { sha256Hex } from '../../core/digest'
import { TransportFailure } from '../../platform/http-transport'
import { memoryFileStore } from '../../platform/memory-file-store'
import { registerTypeface } from '../../platform/typeface'
import { ReaderFontLibrary } from '../../reader/session/fonts/font-library'
import type { ReaderFont } from '../../reader/session/fonts/reader-font'

/** A host with one real typeface, which takes its time, and one that is not there. */
export const sampleFonts = new ReaderFontLibrary({
  catalogAddress: 'https://fonts.example/fonts/catalog-v1.json',
  files: memoryFileStore(),
  register: registerTypeface,
  download: async (url, { onBytes, limit }) => {
    if (url.endsWith('.json'))
      return new TextEncoder().encode(JSON.stringify({ version: 1, fonts: await offeredFonts() }))
    // Fails at once, before any progress is reported.
    if (url.endsWith('missing.ttf')) throw new TransportFailure('connection')
    // Takes about two seconds: 20 steps of 100 ms. With a limit of 1000 the reports run 0, 50, 100
    // up to 950; the full amount is not reported here.
    for (let part = 0; part < 20; part++) {
      onBytes?.((limit * part) / 20)
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
    return readSampleFace()
  },
})
const readSampleFace = async () => new Uint8Array(await (await fetch(sampleFace)).arrayBuffer())

async function offeredFonts(): Promise<ReaderFont[]> {
  const face = await readSampleFace()
  // Digest and size are taken from the real bytes, so they match what the download hands over.
  // Both fonts share them, though one can't be fetched.
  const font = { languages: ['en', 'zh', 'ar'], sha256: sha256Hex(face), bytes: face.length }
  return [
    { ...font, id: 'river', name: 'River', url: 'https://fonts.example/river.ttf' },
    { ...font, id: 'stone', name: 'Stone', url: 'https://fonts.example/missing.ttf' },
  ]
}
