/*
 * Links each language's phrasebook to its group lines, so that code holding a `Phrasebook` needs
 * no language code to find them.
 */
import { phrasebooks } from '../../phrases';
import type { Phrasebook } from '../../phrases';
import { englishGroupChatPhrases } from './en';
import type { GroupChatPhrases } from './groupLines';
import { indonesianGroupChatPhrases } from './id';
import { japaneseGroupChatPhrases } from './ja';
import { koreanGroupChatPhrases } from './ko';
import { traditionalChineseGroupChatPhrases } from './zhTW';

export type { GroupChatPhrases } from './groupLines';

/**
 * Keys are compared by identity, so a copy of a phrasebook would not be found.
 */
const groupChatPhrasesByPhrasebook = new Map<Phrasebook, GroupChatPhrases>([
  [phrasebooks.en, englishGroupChatPhrases],
  [phrasebooks['zh-TW'], traditionalChineseGroupChatPhrases],
  [phrasebooks.ja, japaneseGroupChatPhrases],
  [phrasebooks.ko, koreanGroupChatPhrases],
  [phrasebooks.id, indonesianGroupChatPhrases],
]);

/**
 * Falls back to English for a phrasebook without an entry.
 */
export const getGroupChatPhrases = (phrases: Phrasebook): GroupChatPhrases =>
  groupChatPhrasesByPhrasebook.get(phrases) ?? englishGroupChatPhrases;
