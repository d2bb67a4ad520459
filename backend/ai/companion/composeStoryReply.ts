import { composeReply } from './composeReply';
import { phrasebooks } from './phrases';
import { pickUnusedLine } from './pickUnusedLine';
import type { ParsedPrompt } from './ParsedPrompt';

const storyOpeningSentences = [
  '{name}把手邊的東西放下，椅腳在地板上輕輕響了一聲。窗外有車經過，光從牆上滑過去。',
  '水滾了。{name}關掉爐火，把兩個杯子並排擺好，其中一個的杯耳朝著你。',
  '{name}停下腳步，回過頭來。風把一張紙吹到桌邊，{name}伸手按住它。',
  '樓上有人在練琴，同一句彈了三遍。{name}跟著哼到一半，停下來看你。',
  '{name}拉開窗簾，外面的招牌剛好亮起來，半個房間都是藍色的。',
  '門沒有關好，{name}用腳後跟把它推上，手裡還端著一盤切好的水果。',
];

const storyClosingSentences = [
  '{name}沒有再說下去，只把椅子往旁邊挪了一點，空出一個位置。',
  '雨點打在窗框上，越來越密。{name}看著你，等你開口。',
  '{name}把燈轉暗了一格，然後安靜下來。',
  '遠處的火車響了一聲。{name}數到三，又看了你一眼。',
  '{name}把另一半推到你面前，自己先吃了一口。',
  '時鐘走過整點，沒有人去看它。',
];

/**
 * Writes the next part of a story: the role's reply, with narration before and after the reply.
 * Always in Chinese.
 */
export function composeStoryReply(prompt: ParsedPrompt): string {
  const spoken = composeReply({ ...prompt, phrases: phrasebooks['zh-TW'] }).map(
    (line) => `"${line}"`,
  );
  const { name, spokenBefore } = prompt;
  const pickFor = (lines: string[]) =>
    pickUnusedLine(
      lines.map((line) => line.replaceAll('{name}', name)),
      spokenBefore,
    );
  return [pickFor(storyOpeningSentences), ...spoken, pickFor(storyClosingSentences)].join('\n\n');
}
