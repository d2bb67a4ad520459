import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { BackHandler } from 'react-native';
import { isAndroid } from '@/core/app';
import { useAtom } from '@/core/state';
import { isWeb } from '@/platform/device';
import { findForcedUpdate, forcedUpdateAtom } from './findForcedUpdate';
import { openUpdateLink } from './openUpdateLink';
import { UpdateSheet } from './UpdateSheet';

/** Only Android allows an app to quit. */
const canQuit = isAndroid && !isWeb;

/**
 * Blocks the app if its version is no longer supported. The user can only update the app or quit.
 */
export function UpdateAppModal() {
  const { t } = useTranslation();
  const [texts, setTexts] = useAtom(forcedUpdateAtom);
  useEffect(() => {
    // If this check fails, `texts` stays undefined, and the user can continue to use the app.
    void findForcedUpdate().then(setTexts);
  }, [setTexts]);
  return (
    <UpdateSheet
      texts={texts}
      secondaryButton={
        canQuit ? { text: t('放弃使用'), onPress: () => BackHandler.exitApp() } : undefined
      }
      onUpdate={({ link }) => void openUpdateLink(link)}
    />
  );
}
