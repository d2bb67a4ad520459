export { buildQuotedMessage, type QuoteSource } from './buildQuotedMessage';
export { storedObjectUrl } from './storedObjectUrl';
