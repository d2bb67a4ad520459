export { buildQuotedMessage, type QuotedMessageInput } from './buildQuotedMessage';
export { getStoredFileUrl } from './getStoredFileUrl';
