import { useMemo } from 'react';
import { GroupRounds } from './GroupRounds';
import type { GroupRoundRequest, GroupRoundResult } from './types';

/** The rounds of one screen. They go on when it closes. */
export function useGroupAIScheduler(onBusy?: (isBusy: boolean) => void): {
  runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  cancelCurrent: () => void;
} {
  return useMemo(() => {
    const rounds = new GroupRounds(onBusy);
    return {
      runRound: (request) => rounds.run(request),
      cancelCurrent: () => rounds.cancel(),
    };
  }, [onBusy]);
}
