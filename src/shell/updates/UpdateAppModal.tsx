import { atom } from 'jotai';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { BackHandler } from 'react-native';
import { isAndroid } from '@/core/app';
import type { VersionDescription } from '@/core/remote-config';
import { useAtom } from '@/core/state';
import { isWeb } from '@/platform/device';
import { findForcedUpdate } from './findForcedUpdate';
import { openUpdateLink } from './openUpdateLink';
import { UpdateSheet } from './UpdateSheet';

/** Only Android allows an app to quit. */
const canQuit = isAndroid && !isWeb;

/**
 * The texts about the required update. Undefined if this app version is still supported. Set by
 * `UpdateAppModal`, and read by `AppChangelogModal`, which stays hidden while an update is
 * required.
 */
export const forcedUpdateAtom = atom<VersionDescription | undefined>(undefined);

/**
 * Blocks the app if its version is no longer supported. The user can only update the app or quit.
 */
export function UpdateAppModal() {
  const { t } = useTranslation();
  const [texts, setTexts] = useAtom(forcedUpdateAtom);
  useEffect(() => {
    void findForcedUpdate().then(setTexts);
  }, [setTexts]);
  return (
    <UpdateSheet
      texts={texts}
      secondaryButton={
        canQuit ? { text: t('放弃使用'), onPress: () => BackHandler.exitApp() } : undefined
      }
      onUpdate={() => void openUpdateLink(texts?.link ?? '')}
    />
  );
}
