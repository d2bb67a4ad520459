import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRouteParams } from '@/core/routes';
import {
  Button,
  goBackOrToTabs,
  MAX_APP_WIDTH,
  Navbar,
  OverlayModal,
  PINK_TEXT_CLASS,
} from '@/ui/kit';
import { getPreviewedRole } from '../editor/backgroundEditing';
import { RoleProfilePreview } from '../profile/RoleProfilePreview';
import { BackgroundPanel } from './BackgroundPanel';
import { parseBackgroundUrisFromRoute } from './parseBackgroundUrisFromRoute';
import { useEditedBackgrounds } from './useEditedBackgrounds';

type RoleBackgroundParams = {
  /** The URLs of all images, as JSON. */
  backgrounds?: string;
  /** The URL of the first image. Used if `backgrounds` is missing or invalid. */
  background?: string;
};

/**
 * The screen on which the user edits the backgrounds of a role's profile. `useEditedBackgrounds`
 * passes each change to the role editor below this screen, so there is no save button.
 */
export function RoleBackground() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { backgrounds: backgroundsParam, background } = useRouteParams<RoleBackgroundParams>();
  const [role] = useState(getPreviewedRole);
  // If the user has reloaded the page in the browser, the role editor below this screen is gone.
  // Leave the screen, because nothing would save the changes.
  const hasEditor = role !== null;
  useEffect(() => {
    if (!hasEditor) goBackOrToTabs();
  }, [hasEditor]);

  const { backgrounds, add, remove, setCover } = useEditedBackgrounds(() =>
    parseBackgroundUrisFromRoute(backgroundsParam, background),
  );
  const isEmpty = backgrounds.length === 0;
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
            disabled={isEmpty}
            className="h-11 min-w-11"
            textClassName={`text-[16px] ${isEmpty ? 'text-text/30' : PINK_TEXT_CLASS}`}
            onPress={() => setIsPreviewing(true)}
          />
        }
      />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ alignItems: 'center', paddingTop: 16, paddingBottom: bottom + 16 }}
      >
        <BackgroundPanel
          backgrounds={backgrounds}
          onAdd={add}
          onRemove={remove}
          onSetCover={setCover}
          isCovered={isPreviewing}
        />
      </ScrollView>
      <OverlayModal visible={isPreviewing} aria-label={t('预览')} onRequestClose={closePreview}>
        <View className="flex-1 bg-black">
          <View className="w-full flex-1 self-center" style={{ maxWidth: MAX_APP_WIDTH }}>
            <RoleProfilePreview backgrounds={backgrounds} profile={role} onClose={closePreview} />
          </View>
        </View>
      </OverlayModal>
    </View>
  );
}
