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
 * Prepares only one account join at a time. Each preparation creates a new code on the server and
 * replaces the stored code.
 */
const enqueueAccountLinkingCodeTask = createQueue();

/**
 * Creates a code on the server that joins an old account with an account of the sibling app.
 * Returns whether this device has stored the code.
 */
function useEnsureAccountLinkingCode(): boolean {
  const { id, createdAt, uid2 } = useProfile().profile;
  const loginType = useAtomValue(loginTypeAtom);
  /** The id of the account for which a code is stored. */
  const [preparedId, setPreparedId] = useState<string>();

  // Prepare again whenever the profile changes, because the account may have been joined with the
  // sibling app's account in the meantime.
  useEffect(() => {
    if (!id) return undefined;
    let isProfileCurrent = true;
    const prepare = async () => {
      // Preparations run one after another. Skip this preparation if the profile has changed in the
      // meantime.
      if (!isProfileCurrent) return;
      const state = await prepareTascalRebindMigration(id, createdAt, uid2, loginType);
      if (isProfileCurrent) setPreparedId(state?.sourceUserId);
    };
    enqueueAccountLinkingCodeTask(prepare).catch((error: unknown) => {
      // Only log the error, because the next start of the app tries again.
      logger.error('Failed to prepare Tascal rebind migration:', error);
    });
    return () => {
      isProfileCurrent = false;
    };
  }, [id, createdAt, uid2, loginType]);

  return !!id && preparedId === id;
}

/** Asks the user to sign in again. Cannot be closed in any other way. */
function SignInAgainModal({ visible }: { visible: boolean }) {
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

function SignInAgainToLinkAccountsModal() {
  const isPrepared = useEnsureAccountLinkingCode();
  return <SignInAgainModal visible={isPrepared} />;
}

function useIsSignedIn(): boolean {
  // Re-render when the route changes, because the token is not React state. Each sign-in and
  // sign-out changes the route.
  usePathname();
  return !!apiClient.getToken();
}

/**
 * Asks users with an old account to sign in again. The next sign-in joins the old account with the
 * user's account in Tascal, the sibling app.
 */
export function TascalRebindModal() {
  const isSignedIn = useIsSignedIn();
  return isIos && isSignedIn ? <SignInAgainToLinkAccountsModal /> : null;
}
