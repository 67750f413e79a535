import { type Palette, paletteOf } from '../palettes.ts'

const motion = `<style>
    .boat { animation: cross 7s ease-in-out infinite alternate }
    .bob { animation: bob 2.6s ease-in-out infinite alternate }
    .shine { animation: shine 2.6s ease-in-out infinite alternate }
    @keyframes cross { from { transform: translateX(-24px) } to { transform: translateX(26px) } }
    @keyframes bob { from { transform: translateY(-1.5px) rotate(-1.2deg) } to { transform: translateY(1.5px) rotate(1.2deg) } }
    @keyframes shine { from { opacity: .35 } to { opacity: .8 } }
    .bob { transform-box: fill-box; transform-origin: 50% 100% }
  </style>`

/** A ferry on its way from one script's bank to the other's, for whoever waits for a translation. */
export function waitingFerry(moves: boolean): string {
  const { paper, light, mid, deep, ink, accent }: Palette = paletteOf('heather')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 220 220">
  <title>A ferry between two banks</title>
  ${moves ? motion : ''}
  <defs>
    <linearGradient id="sky" x2="0" y2="1"><stop stop-color="${deep}"/><stop offset=".6" stop-color="${mid}"/><stop offset="1" stop-color="${light}"/></linearGradient>
    <clipPath id="round"><circle cx="110" cy="110" r="104"/></clipPath>
  </defs>
  <g clip-path="url(#round)">
    <path fill="url(#sky)" d="M0 0h220v130H0z"/>
    <circle cx="138" cy="62" r="40" fill="${accent}" opacity=".18"/><circle cx="138" cy="62" r="19" fill="${accent}"/>
    <path fill="${deep}" opacity=".7" d="M0 118c30-24 54-24 84-10 30-22 60-26 136 0v30H0z"/>
    <path fill="${deep}" d="M0 128h220v92H0z"/><path fill="${mid}" opacity=".45" d="M0 128h220v14H0z"/>
    <g class="shine" fill="none" stroke="${accent}" stroke-width="2" stroke-linecap="round" opacity=".6"><path d="M122 138h34M116 147h26M130 156h40M96 186h38M60 176h22M146 192h26"/></g>
    <path fill="${ink}" d="M0 124c22-2 40 6 44 16 3 8-16 12-44 12zM220 124c-22-2-40 6-44 16-3 8 16 12 44 12z"/>
    <g fill="${paper}"><path d="M14 82h26v26H14zM180 82h26v26h-26z"/></g><path fill="none" stroke="${ink}" stroke-width="3" d="M27 108v22M193 108v22"/>
    <path fill="none" stroke="${ink}" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round" d="m20 103 7-17 7 17M23 97h8M193 85v4M185 90h16M198 90c-2 6-7 11-13 14M188 90c2 6 7 11 13 14"/>
    <g class="boat"><g class="bob">
      <path fill="none" stroke="${ink}" stroke-width="3" stroke-linecap="round" d="m132 118-8 50"/>
      <path fill="${ink}" d="M72 152c16 6 60 6 76-2-4 13-14 18-36 18s-36-4-40-16z"/><path fill="${ink}" d="M86 153c0-14 8-20 18-20s17 6 17 20z"/><path fill="${accent}" d="M94 153c0-7 4-11 10-11s9 4 9 11z"/>
    </g></g>
  </g>
</svg>
`
}
