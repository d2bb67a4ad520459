import { toPlainText } from '@/ui/rich-text/parseRichText';

/** Words to be said aloud: nothing is bold there, and nobody says the asterisks of "*smiles*". */
export const toSpeech = (text: string): string =>
  toPlainText(text).replace(/(?<![\d*])\*{1,3}([^*]+)\*{1,3}/g, '$1');
