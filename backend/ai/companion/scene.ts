import { composeReply } from './compose';
import { pick } from './pick';
import type { Situation } from './readPrompt';

const beginnings = [
  '{name}把手邊的東西放下，椅腳在地板上輕輕響了一聲。窗外有車經過，光從牆上滑過去。',
  '水滾了。{name}關掉爐火，把兩個杯子並排擺好，其中一個的杯耳朝著你。',
  '{name}停下腳步，回過頭來。風把一張紙吹到桌邊，{name}伸手按住它。',
];

const endings = [
  '{name}沒有再說下去，只把椅子往旁邊挪了一點，空出一個位置。',
  '雨點打在窗框上，越來越密。{name}看著你，等你開口。',
  '{name}把燈轉暗了一格，然後安靜下來。',
];

/** A short scene in prose, for chats that are played as a story. */
export function composeScene(situation: Situation): string {
  const spoken = composeReply(situation).map((line) => `"${line}"`);
  const { name, said } = situation;
  return [pick(beginnings, said), ...spoken, pick(endings, said)]
    .map((paragraph) => paragraph.replaceAll('{name}', name))
    .join('\n\n');
}
