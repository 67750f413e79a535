/** Thrown with the word that tells the reader why their file is no book. */
export class UnreadableFile extends Error {}
