export { cancelGroupRound, endGroupRounds } from './cancelGroupRound';
export { runGroupRound } from './runGroupRound';
export { useGroupAIScheduler } from './useGroupAIScheduler';
export type { GroupRoundMessage, GroupRoundRequest, GroupRoundResult } from './types';
