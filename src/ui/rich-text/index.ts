export { RichText } from './RichText';
export { toPlainText } from './parseRichText';
