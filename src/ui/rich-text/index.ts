export { parseRichText, type RichTextRun } from './parseRichText';
export { RichText, type RichTextProps } from './RichText';
