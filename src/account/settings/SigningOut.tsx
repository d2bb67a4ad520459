import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard } from 'react-native';
import { useAtomValue } from '@/core/state';
import { signOutStepAtom } from '@/session';
import { FullScreenLoading } from '@/ui/kit';

/** Covers every screen while a sign-out runs: what is written now would be gone with it. */
export function SigningOut() {
  const { t } = useTranslation();
  const step = useAtomValue(signOutStepAtom);
  const isVisible = step !== null;
  useEffect(() => {
    if (isVisible) Keyboard.dismiss();
  }, [isVisible]);
  return (
    <FullScreenLoading
      visible={isVisible}
      text={step === 'backingUp' ? t('正在备份数据...') : t('正在退出登录...')}
    />
  );
}
