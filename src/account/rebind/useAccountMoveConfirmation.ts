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
     * The owner of the sibling app's account that the user must confirm. Undefined if the app is
     * not asking for confirmation.
     */
    foundOwner: foundAccount?.owner,
    askToConfirm: (code: string, owner: PublicProfile) => setFoundAccount({ code, owner }),
    cancel: () => setFoundAccount(undefined),
    confirm,
    isMoving,
  };
}
