/*
 * Gathers objects, instruments, tools and games as data, to be merged and indexed by
 * all-motifs.ts. Its keys double as symbol ids, and symbolsFor finds them in a drawing with a
 * pattern of word characters, so a key with a hyphen would be cut short there and the lookup would
 * fail. Renaming a key also breaks drawings that still refer to the old one, because motif throws
 * for an unknown name. The Motifs type accepts any string as a key, so the compiler does not
 * report such a mismatch; it shows only when the drawing is processed.
 */
import type { Motifs } from './motif.ts'

/**
 * "o’clock" can be listed because the lookup keeps curly apostrophes inside words; a straight one
 * splits it, and "clock" still matches. Key and abacus need the even-odd fill rule, which turns
 * their inner outlines into holes. The abacus beads are 12 wide and start 6 left of their rods, as
 * 12 for the rod at 18, and its frame comes last to cover rod ends and the lowest beads, which
 * reach 90 where the opening stops at 88. The camera's circles go from radius 22 to 14 to 7, since
 * the largest painted last would hide the rest. The glasses' handle starts beneath the rim for the
 * same reason.
 */
export const things: Motifs = {
  book: {
    words:
      'book books ledger ledgers diary notebook dictionary library librarian page pages novel archive account atlas',
    drawing: `<path class="a" d="M2 30c16-8 36-6 48 4 12-10 32-12 48-4v58c-16-6-36-4-48 6-12-10-32-12-48-6z"/><path class="c" d="M8 28c14-6 30-4 39 4v50c-11-6-27-8-39-4zM92 28c-14-6-30-4-39 4v50c11-6 27-8 39-4z"/><path class="lb" d="M15 40c9-2 17-1 25 3M15 52c9-2 17-1 25 3M15 64c9-2 17-1 25 3M85 40c-9-2-17-1-25 3M85 52c-9-2-17-1-25 3"/>`,
  },
  letter: {
    words:
      'letter letters envelope envelopes post postman postcard mail mailbox stamp telegram postmistress undelivered',
    drawing: `<path class="c" d="M4 28h92v62H4z"/><path class="a" d="M4 28h92L54 64c-3 2-5 2-8 0z"/><path class="lb" d="M6 88 38 58M94 88 62 58"/><circle class="b" cx="50" cy="62" r="8"/>`,
  },
  pen: {
    words: 'pen quill feather feathers writer poet ink inkwell calligraphy brush manuscript plume',
    drawing: `<path class="a" d="M94 2C60 4 30 26 24 66l-4 12c14-2 22-4 30-10l-6-4c12 0 20-4 28-14l-10-2c16-6 26-22 32-46z"/><path class="lc" d="M84 12C60 26 38 46 22 76"/><path class="la" d="M22 76 10 96"/><path class="b" d="M2 90h18l-3 6H5z"/>`,
  },
  key: {
    words: 'key keys lock locksmith keyhole locked',
    drawing: `<path fill-rule="evenodd" class="a" d="M50 2c14 0 24 10 24 22 0 11-8 19-19 21v35h15v8H62v8H45V45C34 43 26 35 26 24 26 12 36 2 50 2zm0 10c-8 0-13 5-13 12s5 12 13 12 13-5 13-12-5-12-13-12z"/><path class="c" d="M45 50h10v5H45z"/>`,
  },
  clock: {
    words: 'clock clocks watch watchmaker hour hours time midnight minute minutes hourglass clockmaker o’clock',
    drawing: `<circle class="a" cx="50" cy="50" r="46"/><circle class="c" cx="50" cy="50" r="37"/><path class="la" d="M50 26v24l16 12"/><path class="lb" d="M50 16v5M50 79v5M16 50h5M79 50h5M26 26l3 3M71 71l3 3M74 26l-3 3M29 71l-3 3"/><circle class="a" cx="50" cy="50" r="4"/>`,
  },
  bell: {
    words: 'bell bells chime ringing alarm',
    drawing: `<path class="la" d="M50 4v8"/><path class="a" d="M50 10c20 0 26 16 26 34 0 20 6 26 14 34H10c8-8 14-14 14-34 0-18 6-34 26-34z"/><path class="b" d="M10 78h80v6H10z"/><circle class="c" cx="50" cy="90" r="7"/><path class="lc" d="M36 30c-3 6-3 16-4 28"/>`,
  },
  umbrella: {
    words: 'umbrella umbrellas parasol',
    drawing: `<path class="la" d="M50 4v80c0 14-20 14-20 0"/><path class="a" d="M2 50C4 24 24 10 50 10s46 14 48 40c-8-6-16-6-24 0-8-6-16-6-24 0-8-6-16-6-24 0-8-6-16-6-24 0z"/><path class="b" d="M50 10c14 8 22 22 24 40-8-6-16-6-24 0z"/><path class="c" d="M50 10C36 18 28 32 26 50c-8-6-16-6-24 0C4 24 24 10 50 10z"/>`,
  },
  suitcase: {
    words: 'suitcase suitcases luggage trunk bag baggage box boxes parcel package briefcase',
    drawing: `<path class="la" d="M36 32V20h28v12"/><path class="a" d="M6 32h88v62H6z"/><path class="b" d="M18 32h8v62h-8zM74 32h8v62h-8z"/><path class="c" d="M42 54h16v12H42z"/>`,
  },
  ticket: {
    words: 'ticket tickets coin coins money cash coupon receipt bill',
    drawing: `<path class="c" d="M4 26h92v16a9 9 0 0 0 0 18v16H4V60a9 9 0 0 0 0-18z"/><path class="lb" stroke-dasharray="4 6" d="M70 28v46"/><path class="a" d="M16 38h40v6H16zM16 50h28v5H16zM16 60h34v5H16z"/>`,
  },
  map: {
    words: 'map maps cartographer compass chart border surveyor explorer route',
    drawing: `<circle class="a" cx="50" cy="50" r="46"/><circle class="b" cx="50" cy="50" r="38"/><path class="c" d="m50 10 9 31 31 9-31 9-9 31-9-31-31-9 31-9z"/><path class="a" d="m50 10 9 31-9 9zM90 50l-31 9-9-9zM50 90l-9-31 9-9zM10 50l31-9 9 9z"/>`,
  },
  knife: {
    words: 'knife dagger blade sword swords murder murdered murderer blood weapon duel sabre',
    drawing: `<path class="c" d="M50 2c8 12 9 28 8 58H42C41 30 42 14 50 2z"/><path class="b" d="M50 2c8 12 9 28 8 58h-8z"/><path class="a" d="M26 60h48v7H26zM44 67h12v22H44z"/><circle class="a" cx="50" cy="91" r="6"/>`,
  },
  crown: {
    words: 'crown king queen prince princess emperor empress throne royal ring',
    drawing: `<path class="c" d="M8 26 28 50 50 12l22 38 20-24-8 52H16z"/><path class="a" d="M16 78h68v12H16z"/><circle class="b" cx="8" cy="24" r="5"/><circle class="b" cx="50" cy="10" r="6"/><circle class="b" cx="92" cy="24" r="5"/><circle class="a" cx="50" cy="60" r="6"/>`,
  },
  mask: {
    words: 'mask masks theatre theater actor actress stage opera carnival puppet puppets circus clown',
    drawing: `<path class="a" d="M14 14c24 8 48 8 72 0 4 44-8 74-36 82C22 88 10 58 14 14z"/><path class="c" d="M24 38c8-8 16-6 20 2-8 6-14 4-20-2zM76 38c-8-8-16-6-20 2 8 6 14 4 20-2zM32 62c10 8 26 8 36 0-2 14-10 20-18 20s-16-6-18-20z"/><path class="lb" d="M50 42v12"/>`,
  },
  violin: {
    words: 'violin cello fiddle guitar lute song music musician orchestra concert pipa',
    drawing: `<path class="a" d="M47 2h6v40h-6z"/><path class="a" d="M50 36c14 0 18 8 16 16-2 6-2 8 2 12 12 12 4 32-18 32S20 76 32 64c4-4 4-6 2-12-2-8 2-16 16-16z"/><path class="b" d="M46 30h8v40h-8z"/><path class="lc" d="M38 62c-3 4 2 8-1 13M62 62c3 4-2 8 1 13M43 80h14M42 8h16M42 15h16"/>`,
  },
  piano: {
    words: 'piano pianist organ melody tune keyboard typewriter',
    drawing: `<path class="a" d="M6 26h88v52H6zM12 78h7v18h-7zM81 78h7v18h-7z"/><path class="c" d="M12 50h76v20H12z"/><path class="a" d="M20 50h5v12h-5zM30 50h5v12h-5zM46 50h5v12h-5zM56 50h5v12h-5zM66 50h5v12h-5zM80 50h5v12h-5z"/><path class="b" d="M2 20h96v8H2z"/>`,
  },
  record: {
    words: 'record gramophone vinyl phonograph sound echo',
    drawing: `<path class="b" d="M54 50C50 30 58 8 92 2c-2 24 0 40 6 50-18-6-32-6-44-2z"/><path class="la" d="M56 48C44 54 44 62 44 70"/><path class="a" d="M12 76h64v20H12z"/><path class="c" d="M18 70h52v6H18z"/>`,
  },
  radio: {
    words: 'radio signal signals broadcast transmitter frequency antenna satellite voice wireless',
    drawing: `<path class="la" d="m66 36 20-32"/><path class="a" d="M4 34h92v56H4z"/><circle class="c" cx="30" cy="62" r="17"/><path class="lb" d="M19 56h22M17 62h26M19 68h22"/><path class="c" d="M56 44h32v12H56z"/><path class="la" d="M76 44v12"/><circle class="b" cx="64" cy="74" r="6"/><circle class="b" cx="82" cy="74" r="6"/><path class="a" d="M12 90h8v6h-8zM80 90h8v6h-8z"/>`,
  },
  telephone: {
    words: 'telephone phone call receiver switchboard',
    drawing: `<path class="a" d="M6 38c0-24 88-24 88 0l-3 8H71l-3-10H32l-3 10H9z"/><path class="a" d="M36 40h28l18 34v22H18V74z"/><circle class="c" cx="50" cy="70" r="15"/><circle class="b" cx="50" cy="70" r="6"/>`,
  },
  camera: {
    words: 'camera photograph photographs photographer photo film cinema projector',
    drawing: `<path class="a" d="M4 32h24l8-14h28l8 14h24v58H4z"/><circle class="c" cx="50" cy="60" r="22"/><circle class="a" cx="50" cy="60" r="14"/><circle class="b" cx="50" cy="60" r="7"/><path class="c" d="M78 40h10v6H78z"/>`,
  },
  needle: {
    words:
      'needle thread tailor sewing seamstress dress coat cloth silk embroidery weaver loom scissors button knitting wool',
    drawing: `<path class="b" d="M20 60h32v26H20z"/><path class="lc" d="M20 66h32M20 72h32M20 78h32"/><path class="a" d="M14 52h44v8H14zM14 86h44v9H14z"/><path class="la" d="M84 6 66 92"/><path class="lb" d="M52 70c20 8 4-40 26-44 10-2 8-16 4-14"/>`,
  },
  glasses: {
    words: 'glasses spectacles detective magnifying eye eyes lens telescope observatory inspector mirror clue clues',
    drawing: `<path class="la" style="stroke-width:10" d="m62 64 28 28"/><circle class="a" cx="42" cy="42" r="38"/><circle class="c" cx="42" cy="42" r="29"/><path class="lb" d="M24 42c0-10 8-18 18-18"/>`,
  },
  hat: {
    words: 'hat hats bowler gentleman magician top-hat butler',
    drawing: `<path class="a" d="M26 18c12-6 36-6 48 0l-2 54H28z"/><path class="c" d="M28 58h44l-1 14H28z"/><path class="a" d="M2 72c20 6 76 6 96 0-4 16-18 22-48 22S6 88 2 72z"/>`,
  },
  bottle: {
    words: 'bottle bottles wine liquor poison potion medicine perfume vial pharmacy drug message',
    drawing: `<path class="b" d="M43 2h14v10H43z"/><path class="a" d="M43 12h14v20c14 6 16 12 16 22v42H27V54c0-10 2-16 16-22z"/><path class="c" d="M33 58h34v24H33z"/><path class="lb" d="M39 66h22M39 74h16"/>`,
  },
  machine: {
    words: 'robot robots machine machines android automaton engine gear gears factory computer ai algorithm',
    drawing: `<path class="la" d="M50 14V6"/><circle class="c" cx="50" cy="6" r="5"/><path class="a" d="M22 14h56v36H22zM14 56h72v34H14z"/><circle class="c" cx="37" cy="31" r="7"/><circle class="c" cx="63" cy="31" r="7"/><path class="b" d="M42 50h16v6H42zM28 64h20v16H28z"/><circle class="c" cx="66" cy="72" r="6"/><path class="a" d="M26 90h14v6H26zM60 90h14v6H60z"/>`,
  },
  flag: {
    words: 'war soldier soldiers army battle flag revolution drum trench front banner',
    drawing: `<path class="a" d="M18 4h6v92h-6zM8 92h26v4H8z"/><path class="c" d="M24 10c22-10 34 10 68 0v40c-34 10-46-10-68 0z"/><path class="b" d="M24 26c22-10 34 10 68 0v10c-34 10-46-10-68 0z"/>`,
  },
  abacus: {
    words: 'abacus abacuses bookkeeper accountant sums arithmetic',
    drawing: `<path class="lb" style="stroke-width:2" d="M18 10v82M34 10v82M50 10v82M66 10v82M82 10v82"/><path class="c" d="M12 24h12v8h-12zM28 18h12v8h-12zM44 24h12v8h-12zM60 18h12v8h-12zM76 24h12v8h-12z"/><path class="c" d="M12 52h12v8h-12zM12 62h12v8h-12zM12 72h12v8h-12zM12 82h12v8h-12zM28 44h12v8h-12zM28 54h12v8h-12zM28 72h12v8h-12zM28 82h12v8h-12zM44 44h12v8h-12zM44 54h12v8h-12zM44 64h12v8h-12zM44 74h12v8h-12zM60 44h12v8h-12zM60 62h12v8h-12zM60 72h12v8h-12zM60 82h12v8h-12zM76 44h12v8h-12zM76 54h12v8h-12zM76 64h12v8h-12zM76 82h12v8h-12z"/><path class="a" fill-rule="evenodd" d="M2 4h96v92H2zM10 12v24h80V12zM10 41v47h80V41z"/>`,
  },
  chess: {
    words: 'chess game games dice cards card gambler player go-game',
    drawing: `<path class="a" d="M28 80c0-22 18-24 16-40-8 6-14 8-22 8l-6-12C28 30 30 12 50 8l4-6 4 10c20 10 22 40 16 68z"/><path class="b" d="M56 14c16 12 16 40 12 66h-8c4-24 6-46-4-66z"/><path class="a" d="M20 82h60v14H20z"/><circle class="c" cx="42" cy="24" r="3"/><path class="c" d="M20 86h60v3H20z"/>`,
  },
}
