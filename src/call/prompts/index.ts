export { formatMessageContent } from './formatMessageContent';
export { getCallOpeningLine } from './getCallOpeningLine';
export { getCallSystemPrompt } from './getCallSystemPrompt';
