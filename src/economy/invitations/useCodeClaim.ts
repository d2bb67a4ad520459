import { useRef, useState } from 'react';
import { claimInvitation, isInvitationClaimed } from './claimInvitation';

const LENGTH = 6;

/** The sheet in which a friend's code is entered, once. */
export function useCodeClaim() {
  const [isOpen, setIsOpen] = useState(false);
  const [code, setCode] = useState('');
  const [isClaimed, setIsClaimed] = useState(isInvitationClaimed);
  const [isClaiming, setIsClaiming] = useState(false);
  // A press may come before the state has reached the button.
  const isRunning = useRef(false);

  async function claim(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsClaiming(true);
    if (await claimInvitation(code)) {
      setIsClaimed(true);
      setCode('');
      setIsOpen(false);
    }
    isRunning.current = false;
    setIsClaiming(false);
  }

  return {
    isOpen,
    open: () => setIsOpen(true),
    close: () => setIsOpen(false),
    code,
    changeCode: (text: string) => setCode(text.replace(/[^A-Za-z0-9]/g, '').slice(0, LENGTH)),
    isClaimed,
    isClaiming,
    claim,
  };
}
