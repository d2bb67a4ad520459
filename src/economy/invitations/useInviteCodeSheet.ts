import { useState } from 'react';
import { createTaskLock, useAtomValue } from '@/core/state';
import { hasRedeemedInviteCode, redeemInviteCode } from './redeemInviteCode';

const INVITE_CODE_LENGTH = 6;

/** Ignores further presses while a code is being redeemed. */
const codeRedemptionLock = createTaskLock();

export function useInviteCodeSheet() {
  const [isOpen, setIsOpen] = useState(false);
  const [code, setCode] = useState('');
  const [isClaimed, setIsClaimed] = useState(hasRedeemedInviteCode);
  const isClaiming = useAtomValue(codeRedemptionLock.isRunningAtom);

  async function claim(): Promise<void> {
    const isRewarded = await codeRedemptionLock.run(() => redeemInviteCode(code));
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
    changeCode: (text: string) =>
      setCode(text.replace(/[^A-Za-z0-9]/g, '').slice(0, INVITE_CODE_LENGTH)),
    isClaimed,
    isClaiming,
    claim,
  };
}
