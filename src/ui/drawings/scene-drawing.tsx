import type { ComponentType } from 'preact'
import styles from './scene-drawing.module.css'

/** A round piece of sky. The ridges end on its edge, so that nothing needs to be cut off. */
const Sky = () => <circle cx="100" cy="64" r="56" fill="var(--sky)" />

const NearRidge = () => (
  <path d="M57.1 100 C76 86 92 104 112 98 S134 90 144.5 98 A56 56 0 0 1 57.1 100Z" fill="var(--near)" />
)

const Ridges = () => (
  <>
    <path d="M44.6 72 C58 56 72 54 88 64 S124 78 156 66 A56 56 0 0 1 44.6 72Z" fill="var(--far)" />
    <path d="M47.7 84 C66 92 80 74 102 76 S138 96 150.6 88 A56 56 0 0 1 47.7 84Z" fill="var(--mid)" />
    <NearRidge />
  </>
)

const Stars = () => (
  <path
    d="M70 34v.01M88 22v.01M134 42v.01M60 52v.01M118 20v.01"
    stroke="var(--moon)"
    stroke-width="2.4"
    stroke-linecap="round"
  />
)

/** A house on the hills, with a light in its window. */
const Hills = () => (
  <>
    <Sky />
    <Stars />
    <circle cx="82" cy="42" r="15" fill="var(--halo)" />
    <circle cx="82" cy="42" r="10" fill="var(--moon)" />
    <Ridges />
    <path d="M110 80V68l9-7 9 7v14Z" fill="var(--paper)" />
    <path
      d="M107 69.5l12-9.500 12 9.500"
      fill="none"
      stroke="var(--wood-edge)"
      stroke-width="3"
      stroke-linejoin="round"
      stroke-linecap="round"
    />
    <path d="M116.500 71h5v5.500h-5Z" fill="var(--flame)" />
  </>
)

const Moon = () => (
  <>
    <Sky />
    <Stars />
    <circle cx="103" cy="54" r="33" fill="var(--halo)" />
    <circle cx="103" cy="54" r="23" fill="var(--moon)" />
    <path d="M48 62h38M30 70h44M118 46h42M132 54h38" stroke="var(--far)" stroke-width="5" stroke-linecap="round" />
    <NearRidge />
  </>
)

/** Three books, and room for more. */
const Shelf = () => (
  <>
    <Sky />
    <path d="M52 50h13v46H52Z" fill="var(--cloth)" />
    <path d="M67 42h11v54H67Z" fill="var(--wood-edge)" />
    <path d="M52 58h13M52 87h13M67 50h11" stroke="var(--moon)" stroke-width="2" opacity="0.7" />
    <path d="M90 96L79.1 55.4l10.6-2.8L100.6 93.2Z" fill="var(--flame)" />
    <path d="M30 96h140v7H30Z" fill="var(--wood)" />
    <path d="M30 103h140v3H30ZM48 106h7v10ZM152 106h-7v10Z" fill="var(--wood-edge)" />
  </>
)

const Lamp = () => (
  <>
    <Sky />
    <Ridges />
    <circle cx="100" cy="68" r="40" fill="var(--flame)" opacity="0.18" />
    <circle cx="100" cy="68" r="28" fill="var(--flame)" opacity="0.28" />
    <path d="M88 46a12 14 0 0 1 24 0" fill="none" stroke="var(--ink)" stroke-width="3" />
    <path d="M85 52h30l4 40H81Z" fill="var(--paper)" opacity="0.85" />
    <path d="M100 62c7 9 8 12 8 16a8 8 0 0 1-16 0c0-4 1-7 8-16Z" fill="var(--flame)" />
    <path d="M90 44h20l6 9H84ZM79 91h42v8H79Z" fill="var(--ink)" />
  </>
)

const Letter = () => (
  <>
    <Sky />
    <Stars />
    <Ridges />
    <path d="M56 52h88v54H56Z" fill="var(--paper)" />
    <path d="M56 106l36-32h16l36 32Z" fill="var(--paper-fold)" opacity="0.6" />
    <path d="M56 52h88l-44 34Z" fill="var(--paper-fold)" />
    <circle cx="100" cy="82" r="8" fill="var(--cloth)" />
  </>
)

/** A feather in its ink, for pages that wait for something to be written. */
const Quill = () => (
  <>
    <Sky />
    <Ridges />
    <path d="M98 90C98 62 112 34 146 18C150 50 132 72 103 80Z" fill="var(--paper)" />
    <path d="M98 92C102 68 116 44 140 26" fill="none" stroke="var(--paper-fold)" stroke-width="2.5" />
    <path d="M84 82h28v7l6 5v14H78V94l6-5Z" fill="var(--ink)" />
    <path d="M82 80h32v6H82Z" fill="var(--wood)" />
  </>
)

const motifs = { hills: Hills, moon: Moon, shelf: Shelf, lamp: Lamp, letter: Letter, quill: Quill } satisfies Record<
  string,
  ComponentType
>

export type SceneDrawingName = keyof typeof motifs

/** A small picture from the world of the sign-in page, for pages that have nothing else to show. */
export function SceneDrawing({ name, width }: { readonly name: SceneDrawingName; readonly width: number }) {
  const Motif = motifs[name]
  return (
    <svg class={styles.drawing} viewBox="28 6 144 116" width={width} aria-hidden="true">
      <Motif />
    </svg>
  )
}
