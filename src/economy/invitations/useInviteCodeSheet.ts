import { useState } from 'react';
import { createExclusiveTask, useAtomValue } from '@/core/state';
import { claimInvitation, isInvitationClaimed } from './claimInvitation';

const CODE_LENGTH = 6;

/** Ignores further presses while a code is being redeemed. */
const claimTask = createExclusiveTask();

/** Controls the sheet in which the user enters a friend's invitation code. */
export function useInviteCodeSheet() {
  const [isOpen, setIsOpen] = useState(false);
  const [code, setCode] = useState('');
  const [isClaimed, setIsClaimed] = useState(isInvitationClaimed);
  const isClaiming = useAtomValue(claimTask.isRunningAtom);

  async function claim(): Promise<void> {
    const isRewarded = await claimTask.run(() => claimInvitation(code));
    if (!isRewarded) return;
    setIsClaimed(true);
    setCode('');
    setIsOpen(false);
  }

  return {
    isOpen,
    open: () => setIsOpen(true),
    close: () => setIsOpen(false),
    code,
    changeCode: (text: string) => setCode(text.replace(/[^A-Za-z0-9]/g, '').slice(0, CODE_LENGTH)),
    isClaimed,
    isClaiming,
    claim,
  };
}
