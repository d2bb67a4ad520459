import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { apiClient } from '@/core/api';
import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { useProfile } from '@/core/profile';
import { loginTypeAtom, useAtomValue } from '@/core/state';
import { createQueue } from '@/platform/queue';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';
import { useAuth } from '../auth/useAuth';
import { prepareTascalRebindMigration } from './rebindState';

/**
 * Prepares only one account at a time, because each preparation creates a code and overwrites the
 * stored code.
 */
const queueAccountJoinPreparation = createQueue();

/**
 * Prepares joining an old account with an account of the sibling app. Returns true when the
 * preparation is complete. The user must then sign in again, which joins the accounts.
 */
function useMustSignInAgain(): boolean {
  const { id, createdAt, uid2 } = useProfile().profile;
  const loginType = useAtomValue(loginTypeAtom);
  /** The id of the account that is ready to be joined after another sign-in. */
  const [preparedId, setPreparedId] = useState<string>();

  useEffect(() => {
    if (!id) return undefined;
    let isCurrent = true;
    const prepare = async () => {
      // The profile has changed since this preparation was queued. Skip it, because another
      // preparation with the new profile follows.
      if (!isCurrent) return;
      const state = await prepareTascalRebindMigration(id, createdAt, uid2, loginType);
      if (isCurrent) setPreparedId(state?.sourceUserId);
    };
    queueAccountJoinPreparation(prepare).catch((error: unknown) =>
      logger.error('Failed to prepare Tascal rebind migration:', error),
    );
    return () => {
      isCurrent = false;
    };
  }, [id, createdAt, uid2, loginType]);

  return !!id && preparedId === id;
}

function SignInAgainPrompt() {
  const { t } = useTranslation();
  const { logout } = useAuth();
  const mustSignInAgain = useMustSignInAgain();
  const [isSigningOut, setIsSigningOut] = useState(false);

  const signInAgain = async () => {
    // Hide the prompt, because the app covers the screen with the progress of the sign-out. After a
    // success, the prompt stays hidden, and the app opens the sign-in screen.
    setIsSigningOut(true);
    try {
      await logout();
    } catch (error) {
      logger.error('Failed to sign out for the Tascal rebind:', error);
      setIsSigningOut(false);
    }
  };

  return (
    // The modal cannot be closed, because the user must sign in again.
    <ModalCenter
      visible={mustSignInAgain && !isSigningOut}
      aria-label={t('重新登录')}
      onClose={() => undefined}
    >
      <ThemedText className="mb-6 text-center">{t('登录态已过期，请重新登录')}</ThemedText>
      <Button variant="confirm" text={t('重新登录')} onPress={signInAgain} />
    </ModalCenter>
  );
}

function useIsSignedIn(): boolean {
  // A change of the token does not re-render this component, because the token is not React state.
  // But each sign-in and sign-out also changes the route, so re-render with the route.
  usePathname();
  return !!apiClient.getToken();
}

/**
 * Asks users of old accounts to sign in again, so that their account can be joined with an account
 * of the sibling app.
 */
export function TascalRebindModal() {
  const isSignedIn = useIsSignedIn();
  return isIos && isSignedIn ? <SignInAgainPrompt /> : null;
}
