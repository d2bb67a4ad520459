import { toPlainText } from '@/ui/rich-text/parseRichText';

/**
 * Prepares text for speech synthesis. Removes formatting, and the asterisks around actions such as
 * "*smiles*".
 */
export const toSpokenText = (text: string): string =>
  toPlainText(text).replace(/(^|[^\d*])\*{1,3}([^*]+)\*{1,3}/g, '$1$2');
