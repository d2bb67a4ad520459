export { buildQuotedMessage, type QuoteSource } from './buildQuotedMessage';
export { getStoredFileUrl } from './getStoredFileUrl';
