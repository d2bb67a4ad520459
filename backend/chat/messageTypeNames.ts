import en from '@/locales/en.json';
import id from '@/locales/id.json';
import ja from '@/locales/ja.json';
import ko from '@/locales/ko.json';
import zhTw from '@/locales/zh_tw.json';
import type { Locale } from '../http/texts';

const translationsByLocale: Record<Locale, Record<string, string>> = {
  en,
  'zh-TW': zhTw,
  id,
  ja,
  ko,
};

/**
 * Maps types of messages without text to their names in Chinese, which are the keys of the app's
 * translations.
 */
const translationKeyByMessageType: Record<string, string> = {
  red_packet: '红包',
  transfer: '转账',
  gift: '礼物',
  tap: '拍一拍',
  user_image: '图片',
  voice_message: '语音',
  call_record: '语音通话',
};

export const getMessageTypeName = (type: string, locale: Locale): string =>
  translationsByLocale[locale][translationKeyByMessageType[type] ?? ''] ?? type;
