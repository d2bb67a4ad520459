import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { roleBackgroundsAtom } from '@/core/state';
import type { Contact } from '@/model';
import { Button, MAX_APP_WIDTH, Navbar, OverlayModal, PINK_TEXT_CLASS } from '@/ui/kit';
import { useRunOnUnmount } from '@/ui/kit/useRunOnUnmount';
import { profileFromContact } from '../profile/roleProfile';
import { RoleProfilePreview } from '../profile/RoleProfilePreview';
import { BackgroundPanel } from './BackgroundPanel';
import { useScreenInput } from './useScreenInput';

/**
 * The screen on which the user edits the background images of a role's profile. There is no save
 * button, because the images go back to the role editor when this screen closes.
 */
export function RoleBackground() {
  const input = useScreenInput(roleBackgroundsAtom);
  return input ? <BackgroundImagesEditor {...input} /> : <View className="flex-1 bg-background" />;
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
  onClose: (images: string[]) => void;
}

function BackgroundImagesEditor({ role, onClose }: BackgroundImagesEditorProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const [images, setImages] = useState(role.backgrounds ?? []);
  useRunOnUnmount(() => onClose(images));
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
          onAdd={(urls) => setImages((now) => [...now, ...urls])}
          onRemove={(index) => setImages((now) => removeImage(now, index))}
          onSetCover={(index) => setImages((now) => moveImageToFront(now, index))}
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
