/*
 * Builds one Markdown text from the sample words and renders it, with an image builder that
 * returns null.
 */
import { VarnelMarkdown } from '../../../ui/markdown/varnel-markdown'
import { useSample } from '../sample'

export default function Markdown() {
  const { title, sentence, words } = useSample()
  // The ordered list starts at 98, so its third entry is 100 and the markers widen from two digits
  // to three.
  const source = [
    `# ${title}`,
    `${sentence}**${words[0]}** *${words[1]}* \`code 42\` <b>${words[2]}</b>`,
    sentence + sentence,
    '---',
    `## ${title}`,
    `> ${sentence}`,
    `> ${words[3]}`,
    `### ${title}`,
    ...words.map((word) => `- ${word}`),
    ...words.map((word, index) => `${index + 98}. ${word}: ${sentence}`),
    `![${title}](missing.png)`,
  ].join('\n')
  return <VarnelMarkdown source={source} paragraphIndentEm={2} imageBuilder={() => null} />
}
