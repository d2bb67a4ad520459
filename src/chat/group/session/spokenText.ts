import { readContent, type ForEachKind, applyKind } from '@/model';
import {
  formatGroupQuotedPrefix,
  formatGroupStickerUserText,
  formatGroupTapUserText,
} from '../director';

const nothing = () => '';
const understood = ({ completion }: { completion?: string }) => completion?.trim() ?? '';

const TEXTS: ForEachKind<string> = {
  text: ({ content, quotedMessage }) => formatGroupQuotedPrefix(quotedMessage) + (content ?? ''),
  tap: formatGroupTapUserText,
  sticker: formatGroupStickerUserText,
  user_image: understood,
  user_voice: understood,
  voice_message: nothing,
  transfer: nothing,
  red_packet: nothing,
  gift: nothing,
  call_record: nothing,
  pat_user: nothing,
  recalled_message: nothing,
  group_hint: nothing,
};

/** What a message of the user says in words. The group answers nothing that says nothing. */
export const getSpokenText = (content: string): string =>
  (applyKind(TEXTS, readContent(content)) ?? '').trim();
