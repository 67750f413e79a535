import styles from './evening-scene.module.css'

const stars = [
  [62, 74, 1],
  [118, 36, 1.4],
  [206, 92, 1],
  [262, 48, 1.2],
  [318, 118, 1],
  [348, 62, 1.5],
  [88, 150, 0.9],
  [286, 176, 0.9],
] as const

/** The leaves of an open book as hills under the moon: each leaf rises from the fold and falls towards the edge. */
const leaves = [
  { top: 262, bulge: 40, edge: 292, color: '#6b3d1f' },
  { top: 282, bulge: 34, edge: 318, color: '#4c2c19' },
  { top: 304, bulge: 28, edge: 346, color: '#352015' },
  { top: 330, bulge: 22, edge: 376, color: '#221712' },
] as const

const leaf = ({ top, bulge, edge }: (typeof leaves)[number]) =>
  `M200 ${top} C232 ${top - bulge} 320 ${top - bulge} 420 ${edge} V420 H-20 V${edge} C80 ${top - bulge} 168 ${top - bulge} 200 ${top}Z`

/** What stands behind the panel. It is night there by day as well. */
export const EveningScene = () => (
  <div class={styles.scene}>
    <svg aria-hidden="true" class={styles.drawing} viewBox="0 0 400 400" preserveAspectRatio="xMidYMax slice">
      <defs>
        <linearGradient id="evening-sky" x2="0" y2="1">
          <stop offset="0" stop-color="#15120f" />
          <stop offset="0.45" stop-color="#2c1d15" />
          <stop offset="0.72" stop-color="#8e4a20" />
        </linearGradient>
        <radialGradient id="evening-moon">
          <stop offset="0" stop-color="#f0c08a" stop-opacity="0.5" />
          <stop offset="1" stop-color="#f0a972" stop-opacity="0" />
        </radialGradient>
      </defs>
      <rect width="400" height="400" fill="url(#evening-sky)" />
      {stars.map(([x, y, size]) => (
        <circle key={x} cx={x} cy={y} r={size} fill="#ece4d6" opacity="0.7" />
      ))}
      <circle cx="152" cy="196" r="72" fill="url(#evening-moon)" />
      <circle cx="152" cy="196" r="22" fill="#f6e3c8" />
      {leaves.map((each) => (
        <path key={each.top} d={leaf(each)} fill={each.color} />
      ))}
    </svg>
  </div>
)
