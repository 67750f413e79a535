import type { Chapter } from '../chapter'
import { annotation, block, commented, footnote, ruby, style, term, text } from '../paragraph'

/** Japanese prose with readings, emphasis dots and a poem set from top to bottom. */
export const rainTicket: Chapter = {
  chapter_id: 'rain-ticket-1',
  work_id: 'rain-ticket',
  chapter_no: 1,
  title: '雨の切符',
  locale: 'ja',
  paragraphs: [
    commented(
      52,
      text(
        '峠の駅には、晴れの日の切符と雨の日の切符があった。晴れの日のは白く、雨の日のは薄い青で、値段は同じだが、雨の切符には行き先が書かれていない。',
        ruby('峠', 'とうげ'),
        term('雨の切符', ['峠の駅だけで売られる、行き先のない切符。'], 'the rain ticket'),
      ),
    ),
    text(
      '「行き先は、降りてから決まります」と駅長の織部さんは言う。降りてから、というのが汽車のことなのか雨のことなのか、尋ねた人はまだいない。',
      ruby('織部', 'おりべ'),
      style('bouten', '降りてから'),
      footnote('「降りる」は乗り物から出ることにも、雨が落ちてくることにも似た音で使われる。'),
    ),
    text(
      '私がその切符を買ったのは、十一歳の梅雨の終わりだった。母の傘を借り、弟の長靴をはき、ポケットには父の懐中時計が入っていた。時計は止まっていたが、重さだけは正確だった。',
      ruby('梅雨', 'つゆ'),
      ruby('懐中時計', 'かいちゅうどけい'),
      annotation('梅雨', '六月から七月にかけて続く雨の季節。梅の実が熟すころに降るので、この字を書く。'),
    ),
    text(
      '汽車は二両で、客は私と、大きな風呂敷包みを抱えたおばあさんだけだった。包みはときどき、こつ、こつ、と内側から鳴った。',
      style('bouten', 'こつ、こつ'),
      annotation('風呂敷', '物を包んで運ぶための四角い布。結び方しだいで、瓶でも西瓜でも運べる。'),
    ),
    text('「何が入っているんですか」'),
    text(
      '「雨だれ」とおばあさんは答えた。「うちの軒のは、よその軒のより音が丸いんでね。嫁いだ娘に持っていってやるの」',
    ),
    commented(8, text('私は笑わなかった。止まった時計を持って汽車に乗っている者に、笑う資格はないと思ったからだ。')),
    block('section_break', '＊'),
    text(
      'トンネルを三つ抜けると、窓の外の雨が横に流れるのをやめ、まっすぐに落ちはじめた。駅でもないのに汽車が止まった。線路のわきに小さな石碑があり、こう刻まれていた。',
    ),
    block(
      'vertical',
      'ふるものは\nみな名を持たず\n山の駅12番\n傘ひとつ分の\n空をたたみて',
      { source_layout: { measure: 10 } },
      style('tcy', '12'),
      style('warichu', '山の駅', '今はない／貨物駅'),
    ),
    text(
      'おばあさんは包みをほどき、窓を開けて、何かをそっと外へ放した。音は聞こえなかった。けれど、しばらくして、屋根を打つ雨の音がほんの少しだけ丸くなった。',
    ),
    text('ポケットの中で、父の時計が、こつ、と鳴った。', style('bouten', 'こつ')),
    text(
      '切符を見ると、薄い青の上に、にじんだ字で行き先が浮かんでいた。それは、私が今朝出てきた家の住所だった。',
      style('bold', '私が今朝出てきた家の住所'),
    ),
    block('section_end', '（つづく）'),
  ],
}
