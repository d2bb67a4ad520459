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
 * Runs only one preparation at a time, because each preparation creates a code on the server and
 * replaces the stored code.
 */
const queueRebindPreparation = createQueue();

/**
 * Prepares joining an old account with an account of the sibling app, which creates a code on the
 * server. Returns true when the code is stored on this device. Returns false for accounts that need
 * not be joined.
 */
function usePrepareAccountJoin(): boolean {
  const { id, createdAt, uid2 } = useProfile().profile;
  const loginType = useAtomValue(loginTypeAtom);
  /** The id of the account for which a code is stored. */
  const [preparedId, setPreparedId] = useState<string>();

  // Prepare again whenever the profile changes, because the account may no longer have to be joined.
  useEffect(() => {
    if (!id) return undefined;
    let isProfileCurrent = true;
    const prepare = async () => {
      // Skip this preparation if the profile has changed while the previous one was running.
      if (!isProfileCurrent) return;
      const state = await prepareTascalRebindMigration(id, createdAt, uid2, loginType);
      if (isProfileCurrent) setPreparedId(state?.sourceUserId);
    };
    queueRebindPreparation(prepare).catch((error: unknown) => {
      // Without a code, the prompt does not appear. The next start of the app tries again.
      logger.error('Failed to prepare Tascal rebind migration:', error);
    });
    return () => {
      isProfileCurrent = false;
    };
  }, [id, createdAt, uid2, loginType]);

  return !!id && preparedId === id;
}

/** Asks the user to sign in again. Cannot be closed in any other way. */
function SignInAgainPrompt({ visible }: { visible: boolean }) {
  const { t } = useTranslation();
  const { logout } = useAuth();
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
    <ModalCenter
      visible={visible && !isSigningOut}
      aria-label={t('重新登录')}
      onClose={() => undefined}
    >
      <ThemedText className="mb-6 text-center">{t('登录态已过期，请重新登录')}</ThemedText>
      <Button variant="confirm" text={t('重新登录')} onPress={signInAgain} />
    </ModalCenter>
  );
}

function JoinAccountsPrompt() {
  const isPrepared = usePrepareAccountJoin();
  return <SignInAgainPrompt visible={isPrepared} />;
}

function useIsSignedIn(): boolean {
  // A change of the token does not re-render this component, because the token is not React state.
  // But each sign-in and sign-out also changes the route, so re-render with the route.
  usePathname();
  return !!apiClient.getToken();
}

/**
 * Joins old accounts with the user's account in the sibling app. First prepares this in the
 * background, and then asks the user to sign in again, because the next sign-in joins the accounts.
 */
export function TascalRebindModal() {
  const isSignedIn = useIsSignedIn();
  return isIos && isSignedIn ? <JoinAccountsPrompt /> : null;
}
