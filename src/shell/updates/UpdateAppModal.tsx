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

/** Other systems let no app end itself. */
const canQuit = isAndroid && !isWeb;

/** Set once this version is known to be out of use. */
export const forcedUpdateAtom = atom<VersionDescription | undefined>(undefined);

/** Ends the use of a version that is no longer supported. */
export function UpdateAppModal() {
  const { t } = useTranslation();
  const [texts, setTexts] = useAtom(forcedUpdateAtom);
  useEffect(() => void findForcedUpdate().then(setTexts), [setTexts]);
  return (
    <UpdateSheet
      texts={texts}
      decline={canQuit ? { text: t('放弃使用'), onPress: () => BackHandler.exitApp() } : undefined}
      onUpdate={() => void openUpdateLink(texts?.link ?? '')}
    />
  );
}
