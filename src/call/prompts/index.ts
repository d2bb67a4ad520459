export { formatMessageContent } from './formatMessageContent';
export { DEFAULT_CALL_GREETING, getCallOpeningLine } from './getCallOpeningLine';
export { getCallSystemPrompt } from './getCallSystemPrompt';
