import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard } from 'react-native';
import { useAtomValue } from '@/core/state';
import { signOutStepAtom } from '@/session';
import { FullScreenLoading } from '@/ui/kit';

/**
 * Covers the whole app during a sign-out, because changes that the user makes now would be deleted.
 */
export function SignOutOverlay() {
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
