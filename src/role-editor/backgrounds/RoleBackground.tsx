import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRouteParams } from '@/core/routes';
import {
  Button,
  COLUMN_WIDTH,
  goBackOrToTabs,
  Navbar,
  OverlayModal,
  PINK_TEXT,
  useColumnWidth,
} from '@/ui/kit';
import { getPreviewedRole } from '../editor/previewedRole';
import { RoleProfilePreview } from '../profile/RoleProfilePreview';
import { BackgroundPanel } from './BackgroundPanel';
import { getBackgroundsLayout } from './backgroundsLayout';
import { readBackgrounds } from './readBackgrounds';
import { MAX_BACKGROUNDS, useBackgroundList } from './useBackgroundList';
import { useCardRow } from './useCardRow';
import { useNewBackgrounds } from './useNewBackgrounds';

type RoleBackgroundParams = {
  /** All pictures, as JSON. */
  backgrounds?: string;
  /** The first of them. */
  background?: string;
};

/** The pictures behind a role's profile. Each change goes to the role's editor at once. */
export function RoleBackground() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { backgrounds: opened, background } = useRouteParams<RoleBackgroundParams>();
  const [role] = useState(getPreviewedRole);
  // After a reload there is no editor that would take the pictures.
  const isLost = !role;
  useEffect(() => {
    if (isLost) goBackOrToTabs();
  }, [isLost]);

  const list = useBackgroundList(() => readBackgrounds(opened, background));
  const count = list.backgrounds.length;
  const layout = getBackgroundsLayout(useColumnWidth(), useWindowDimensions().height);
  const row = useCardRow(Math.min(count + 1, MAX_BACKGROUNDS), layout.step);
  const pick = useNewBackgrounds((uris) => row.show(list.add(uris)));

  const [isPreviewing, setIsPreviewing] = useState(false);
  const closePreview = () => setIsPreviewing(false);

  if (!role) return <View className="flex-1 bg-background" />;
  return (
    <View className="flex-1 bg-background">
      <Navbar
        transparent
        title={t('角色背景')}
        right={
          <Button
            text={t('预览')}
            disabled={count === 0}
            className="h-11 min-w-11"
            textClassName={`text-[16px] ${count === 0 ? 'text-text/30' : PINK_TEXT}`}
            onPress={() => setIsPreviewing(true)}
          />
        }
      />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ alignItems: 'center', paddingTop: 16, paddingBottom: bottom + 16 }}
      >
        <BackgroundPanel
          layout={layout}
          list={list}
          row={row}
          isCovered={isPreviewing}
          onAdd={() => void pick(MAX_BACKGROUNDS - count)}
        />
      </ScrollView>
      <OverlayModal visible={isPreviewing} aria-label={t('预览')} onRequestClose={closePreview}>
        <View className="flex-1 bg-black">
          <View className="w-full flex-1 self-center" style={{ maxWidth: COLUMN_WIDTH }}>
            <RoleProfilePreview
              backgrounds={list.backgrounds}
              profile={role}
              onClose={closePreview}
            />
          </View>
        </View>
      </OverlayModal>
    </View>
  );
}
