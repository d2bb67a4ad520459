export { cancelGroupRound, endGroupRounds } from './cancelGroupRound';
export { useGroupAIScheduler } from './useGroupAIScheduler';
export type { GroupRoundMessage, GroupRoundRequest, GroupRoundResult, ReadyRound } from './types';
