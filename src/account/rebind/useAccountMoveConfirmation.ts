import { useState } from 'react';
import type { UserProfile } from '@/model';
import type { PublicProfile } from './bindApi';
import { moveAccountFromTascal } from './moveAccountFromTascal';

/**
 * Moves the user's account from the sibling app into this app after a confirmation. To identify the
 * account, the user copies a code from the sibling app and enters the code here.
 */
export function useAccountMoveConfirmation(reloadProfile: () => Promise<UserProfile>) {
  const [foundAccount, setFoundAccount] = useState<{ code: string; owner: PublicProfile }>();
  const [isMoving, setIsMoving] = useState(false);

  /**
   * Moves the account to this app. Never rejects, because `moveAccountFromTascal` shows all
   * errors.
   */
  const confirm = async () => {
    if (!foundAccount) return;
    setFoundAccount(undefined);
    setIsMoving(true);
    try {
      await moveAccountFromTascal(foundAccount.code, reloadProfile);
    } finally {
      setIsMoving(false);
    }
  };

  return {
    /**
     * The profile of the user's account in the sibling app, shown when the app asks the user to
     * confirm the move. Undefined at all other times.
     */
    foundOwner: foundAccount?.owner,
    askToConfirm: (code: string, owner: PublicProfile) => setFoundAccount({ code, owner }),
    cancel: () => setFoundAccount(undefined),
    confirm,
    isMoving,
  };
}
