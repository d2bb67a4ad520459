import { phrasebooks } from '../../phrases';
import type { Phrasebook } from '../../phrases';
import { english } from './en';
import type { GroupLines } from './groupLines';
import { indonesian } from './id';
import { japanese } from './ja';
import { korean } from './ko';
import { traditionalChinese } from './zhTW';

export type { GroupLines } from './groupLines';

const linesByPhrasebook = new Map<Phrasebook, GroupLines>([
  [phrasebooks.en, english],
  [phrasebooks['zh-TW'], traditionalChinese],
  [phrasebooks.ja, japanese],
  [phrasebooks.ko, korean],
  [phrasebooks.id, indonesian],
]);

export const getGroupLines = (phrases: Phrasebook): GroupLines =>
  linesByPhrasebook.get(phrases) ?? english;
