import { usePathname } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { apiClient } from '@/core/api';
import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { useProfile } from '@/core/profile';
import { loginTypeAtom, useAtomValue } from '@/core/state';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';
import { useAuth } from '../auth/useAuth';
import { prepareTascalRebindMigration } from './rebindState';

/**
 * Prepares an old account for joining it with an account of the sibling app. `isReady` becomes true
 * when the user must sign in again to join the accounts.
 */
function useRebindPreparation() {
  const { id, createdAt, uid2 } = useProfile().profile;
  const loginType = useAtomValue(loginTypeAtom);
  const [isReady, setIsReady] = useState(false);
  // Never run two preparations at the same time, because each of them creates a code on the server.
  const isPreparing = useRef(false);

  useEffect(() => {
    if (!id || isPreparing.current) return undefined;
    let isCurrent = true;
    isPreparing.current = true;
    prepareTascalRebindMigration(id, createdAt, uid2, loginType)
      .then((state) => {
        if (isCurrent) setIsReady(state?.sourceUserId === id);
      })
      .catch((error) => logger.error('Failed to prepare Tascal rebind migration:', error))
      .finally(() => {
        isPreparing.current = false;
      });
    return () => {
      isCurrent = false;
    };
  }, [id, createdAt, uid2, loginType]);

  return { isReady, dismiss: () => setIsReady(false) };
}

function SignInAgainPrompt() {
  const { t } = useTranslation();
  const { logout } = useAuth();
  const { isReady, dismiss } = useRebindPreparation();
  const [isBusy, setIsBusy] = useState(false);

  const signInAgain = async () => {
    setIsBusy(true);
    dismiss();
    try {
      await logout();
    } finally {
      setIsBusy(false);
    }
  };

  return (
    // The modal cannot be closed, because the user must sign in again.
    <ModalCenter visible={isReady} aria-label={t('重新登录')} onClose={() => undefined}>
      <ThemedText className="mb-6 text-center">{t('登录态已过期，请重新登录')}</ThemedText>
      <Button
        variant="confirm"
        disabled={isBusy}
        text={isBusy ? t('登录中...') : t('重新登录')}
        onPress={signInAgain}
      />
    </ModalCenter>
  );
}

/**
 * Asks users of old accounts to sign in again, so that their account can be joined with an account
 * of the sibling app.
 */
export function TascalRebindModal() {
  // This hook re-renders the component after each navigation, which includes each sign-in and
  // sign-out. The component then reads the current token.
  usePathname();
  return isIos && apiClient.getToken() ? <SignInAgainPrompt /> : null;
}
