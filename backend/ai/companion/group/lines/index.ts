import type { Phrasebook } from '../../phrases';
import { en as english } from '../../phrases/en';
import { id as indonesian } from '../../phrases/id';
import { ja as japanese } from '../../phrases/ja';
import { ko as korean } from '../../phrases/ko';
import { zhTW as chinese } from '../../phrases/zhTW';
import { en } from './en';
import type { GroupLines } from './groupLines';
import { id } from './id';
import { ja } from './ja';
import { ko } from './ko';
import { zhTW } from './zhTW';

export type { GroupLines } from './groupLines';

const linesByPhrasebook = new Map<Phrasebook, GroupLines>([
  [english, en],
  [chinese, zhTW],
  [japanese, ja],
  [korean, ko],
  [indonesian, id],
]);

export const getGroupLines = (phrases: Phrasebook): GroupLines =>
  linesByPhrasebook.get(phrases) ?? en;
