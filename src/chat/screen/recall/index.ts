export { RecallDialogs } from './RecallDialogs';
export type { PageRecord } from './reports';
export { useMessageRecall } from './useMessageRecall';
export { useRecalledMessagePeek } from './useRecalledMessagePeek';
