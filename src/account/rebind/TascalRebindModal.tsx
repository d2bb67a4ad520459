import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { apiClient } from '@/core/api';
import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { useProfile } from '@/core/profile';
import { loginTypeAtom, useAtomValue } from '@/core/state';
import { createTaskQueue } from '@/platform/queue';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';
import { useAuth } from '../auth/useAuth';
import { prepareTascalRebindMigration } from './rebindState';

/**
 * Runs the requests for linking codes one at a time. Otherwise, a late response could replace the
 * newest code on this device with an older code.
 */
const enqueueAccountLinkingCodeTask = createTaskQueue();

/**
 * Requests a code with which the next sign-in links this account to Tascal, the sibling app.
 * Returns whether the code is stored. Use this hook only once, because each request replaces the
 * stored code.
 */
function usePrepareAccountLinkingCode(): boolean {
  const { id, createdAt, uid2 } = useProfile().profile;
  const loginType = useAtomValue(loginTypeAtom);
  /** The id of the account for which this hook has stored a linking code. */
  const [preparedId, setPreparedId] = useState<string>();

  // Whenever the profile changes, check again whether the account needs a linking code. If the
  // profile contains `uid2`, the user's id in the sibling app, the accounts are already linked.
  useEffect(() => {
    if (!id) return undefined;
    let isProfileCurrent = true;
    const prepare = async () => {
      // Skip this task if the profile has changed while the task was waiting for earlier tasks.
      if (!isProfileCurrent) return;
      const state = await prepareTascalRebindMigration(id, createdAt, uid2, loginType);
      if (isProfileCurrent) setPreparedId(state?.sourceUserId);
    };
    enqueueAccountLinkingCodeTask(prepare).catch((error: unknown) => {
      // Only log the error, because the app tries again when it next starts.
      logger.error('Failed to prepare Tascal rebind migration:', error);
    });
    return () => {
      isProfileCurrent = false;
    };
  }, [id, createdAt, uid2, loginType]);

  return !!id && preparedId === id;
}

/**
 * Asks the user to sign in again as soon as a linking code is stored. The modal says that the
 * session has expired. In fact, the new sign-in links the account to the sibling app.
 */
function SignInAgainModal() {
  const { t } = useTranslation();
  const isPrepared = usePrepareAccountLinkingCode();
  const { logout } = useAuth();
  const [isSigningOut, setIsSigningOut] = useState(false);

  const signInAgain = async () => {
    // Hide the prompt, because the app shows the progress of the sign-out over the whole screen. If
    // the sign-out succeeds, the prompt stays hidden, and the app opens the sign-in screen.
    setIsSigningOut(true);
    try {
      await logout();
    } catch (error) {
      logger.error('Failed to sign out for the Tascal rebind:', error);
      // Show the prompt again, so that the user can retry.
      setIsSigningOut(false);
    }
  };

  return (
    <ModalCenter
      visible={isPrepared && !isSigningOut}
      aria-label={t('重新登录')}
      onClose={() => undefined}
    >
      <ThemedText className="mb-6 text-center">{t('登录态已过期，请重新登录')}</ThemedText>
      <Button variant="confirm" text={t('重新登录')} onPress={signInAgain} />
    </ModalCenter>
  );
}

function useIsSignedIn(): boolean {
  // Re-render when the route changes, because the token is not React state. Each sign-in and
  // sign-out changes the route.
  usePathname();
  return !!apiClient.getToken();
}

/**
 * Asks users with an old account to sign in again. The next sign-in links this account to the
 * user's account in Tascal, the sibling app. In the code, this linking is also called "rebind" or
 * "migration".
 */
export function TascalRebindModal() {
  const isSignedIn = useIsSignedIn();
  return isIos && isSignedIn ? <SignInAgainModal /> : null;
}
