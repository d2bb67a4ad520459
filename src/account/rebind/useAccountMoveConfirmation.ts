import { useState } from 'react';
import type { UserProfile } from '@/model';
import type { PublicProfile } from './bindApi';
import { moveAccountFromSiblingApp } from './moveAccountFromSiblingApp';

/**
 * The last steps of moving an account from the sibling app: the user enters a code, and confirms
 * the move of the account that has created the code.
 */
export function useAccountMoveConfirmation(reloadProfile: () => Promise<UserProfile>) {
  const [foundAccount, setFoundAccount] = useState<{ code: string; owner: PublicProfile }>();
  const [isMoving, setIsMoving] = useState(false);

  /**
   * Moves the account to this app. Never rejects, because `moveAccountFromSiblingApp` shows all
   * errors.
   */
  const confirm = async () => {
    if (!foundAccount) return;
    setFoundAccount(undefined);
    setIsMoving(true);
    try {
      await moveAccountFromSiblingApp(foundAccount.code, reloadProfile);
    } finally {
      setIsMoving(false);
    }
  };

  return {
    /**
     * The owner of the account that will be moved into this app, while the app asks the user for a
     * confirmation. Otherwise undefined.
     */
    foundOwner: foundAccount?.owner,
    askToConfirm: (code: string, owner: PublicProfile) => setFoundAccount({ code, owner }),
    cancel: () => setFoundAccount(undefined),
    confirm,
    isMoving,
  };
}
