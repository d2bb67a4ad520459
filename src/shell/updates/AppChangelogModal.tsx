import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { AppVersionInfo } from '@/core/remote-config';
import { useAtomValue } from '@/core/state';
import { findOptionalUpdate } from './findOptionalUpdate';
import { forcedUpdateAtom } from './findForcedUpdate';
import { openUpdateLink } from './openUpdateLink';
import { UpdateSheet } from './UpdateSheet';

/** Offers an optional update. Hidden while `UpdateAppModal` requires an update. */
export function AppChangelogModal() {
  const { t } = useTranslation();
  const isForced = useAtomValue(forcedUpdateAtom) !== undefined;
  const [texts, setTexts] = useState<AppVersionInfo>();
  useEffect(() => {
    void findOptionalUpdate().then(setTexts);
  }, []);
  const close = () => setTexts(undefined);
  return (
    <UpdateSheet
      texts={isForced ? undefined : texts}
      secondaryButton={{ text: t('暂不升级'), onPress: close }}
      onUpdate={({ link }) => {
        void openUpdateLink(link);
        close();
      }}
      onClose={close}
    />
  );
}
