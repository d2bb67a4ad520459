import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { roleBackgroundsAtom, useAtom } from '@/core/state';
import type { Contact } from '@/model';
import {
  Button,
  goBackOrToTabs,
  MAX_APP_WIDTH,
  Navbar,
  OverlayModal,
  PINK_TEXT_CLASS,
} from '@/ui/kit';
import { profileFromContact } from '../profile/roleProfile';
import { RoleProfilePreview } from '../profile/RoleProfilePreview';
import { BackgroundPanel } from './BackgroundPanel';

/**
 * The screen on which the user edits the background images of a role's profile. There is no save
 * button, because the role editor below this screen takes the images from `roleBackgroundsAtom`.
 */
export function RoleBackground() {
  const [edited, setEdited] = useAtom(roleBackgroundsAtom);
  // After a reload in the browser, `edited` is null, so leave this screen. Check only on mount,
  // because going back also clears `edited`, and another check would go back a second time.
  const leaveIfRoleIsMissing = useEffectEvent(() => {
    if (!edited) goBackOrToTabs();
  });
  useEffect(() => {
    leaveIfRoleIsMissing();
  }, []);

  if (!edited) return <View className="flex-1 bg-background" />;
  return (
    <BackgroundImagesEditor
      role={edited.role}
      images={edited.images}
      onChange={(getImages) => setEdited((now) => now && { ...now, images: getImages(now.images) })}
    />
  );
}

const removeImage = (images: string[], index: number): string[] =>
  images.filter((_, otherIndex) => otherIndex !== index);

/** Makes an image the cover, which is the first image. */
const moveImageToFront = (images: string[], index: number): string[] => [
  ...images.slice(index, index + 1),
  ...removeImage(images, index),
];

interface BackgroundImagesEditorProps {
  /** The role as it is in the role editor, with unsaved changes. */
  role: Contact;
  images: string[];
  /** Changes the images. `getImages` receives the current images, and returns the new images. */
  onChange: (getImages: (images: string[]) => string[]) => void;
}

function BackgroundImagesEditor({ role, images, onChange }: BackgroundImagesEditorProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const isEmpty = images.length === 0;
  const [isPreviewing, setIsPreviewing] = useState(false);
  const closePreview = () => setIsPreviewing(false);
  // If the role has no introduction, `profileFromContact` returns the persona instead. The preview
  // must not show the persona, so use the original introduction.
  const profile = { ...profileFromContact(role), intro: role.intro };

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
          backgrounds={images}
          onAdd={(urls) => onChange((now) => [...now, ...urls])}
          onRemove={(index) => onChange((now) => removeImage(now, index))}
          onSetCover={(index) => onChange((now) => moveImageToFront(now, index))}
          isCovered={isPreviewing}
        />
      </ScrollView>
      <OverlayModal visible={isPreviewing} aria-label={t('预览')} onRequestClose={closePreview}>
        <View className="flex-1 bg-black">
          <View className="w-full flex-1 self-center" style={{ maxWidth: MAX_APP_WIDTH }}>
            <RoleProfilePreview backgrounds={images} profile={profile} onClose={closePreview} />
          </View>
        </View>
      </OverlayModal>
    </View>
  );
}
