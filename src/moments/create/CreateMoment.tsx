import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { useProfile } from '@/core/profile';
import { Picture } from '@/ui/icons';
import {
  Avatar,
  Button,
  goBackOrToTabs,
  GrowingTextInput,
  Navbar,
  useAppWidth,
  useKeyboardPadding,
} from '@/ui/kit';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';
import { rgbToHex, useTheme } from '@/ui/theme';
import { MomentDraftImage } from './MomentDraftImage';
import { useDraftImagePicker } from './useDraftImagePicker';
import { useMomentDraft } from './useMomentDraft';
import { usePostMoment } from './usePostMoment';

const MAX_MOMENT_LENGTH = 280;

const SIDE_PADDING = 16;
const AVATAR_SIZE = 44;
const AVATAR_GAP = 14;

/** The screen for writing a moment (a post in the feed). The draft is kept if the user leaves. */
export function CreateMoment() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const keyboardSpace = useKeyboardPadding(bottom);
  const { name, avatar } = useProfile().profile;
  // The width of the text column. `MomentDraftImage` calculates the height of the image from it.
  const textWidth = useAppWidth() - 2 * SIDE_PADDING - AVATAR_SIZE - AVATAR_GAP;
  const { draft, setText, replaceImage } = useMomentDraft();
  const { isAddingImage, chooseImage } = useDraftImagePicker(replaceImage);
  const { isPosting, canPost, shownDraft, post } = usePostMoment(draft);
  const { text, image } = shownDraft;
  const isImageLocked = isPosting || isAddingImage;
  useEffect(() => {
    sensorTrack.pageView();
  }, []);

  return (
    <Animated.View className="flex-1 bg-surface" style={keyboardSpace}>
      <Navbar
        transparent
        left={
          <Button
            text={t('取消')}
            className="min-h-11 min-w-11"
            textClassName="text-[16px] font-normal leading-[22px] text-text/80"
            onPress={goBackOrToTabs}
          />
        }
        right={
          <Button
            text={t(isPosting ? '发布中...' : '发布')}
            variant="secondary"
            disabled={!canPost || isAddingImage}
            className="min-h-9 self-center rounded-full px-[18px]"
            textClassName="text-[15px] leading-5"
            onPress={() => void post()}
          />
        }
      />
      <ScrollView
        className="flex-1"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="flex-row pb-6 pt-3"
        contentContainerStyle={{ gap: AVATAR_GAP, paddingHorizontal: SIDE_PADDING }}
      >
        <Avatar uri={avatar} size={AVATAR_SIZE} name={name} />
        <View style={{ width: textWidth }}>
          <View className="min-h-11">
            <GrowingTextInput
              autoFocus
              fitsPlaceholder
              scrollEnabled={false}
              editable={!isPosting}
              value={text}
              maxLength={MAX_MOMENT_LENGTH}
              placeholder={t('分享你的想法...')}
              className="py-2.5 text-[17px] leading-6 outline-none"
              onChangeText={setText}
            />
          </View>
          {image ? (
            <MomentDraftImage
              image={image}
              width={textWidth}
              onRemove={isImageLocked ? undefined : () => replaceImage(undefined)}
            />
          ) : null}
        </View>
      </ScrollView>
      <View
        className="flex-row items-center justify-between border-t border-border px-4 pt-1"
        style={{ paddingBottom: bottom + 4 }}
      >
        <Button
          accessibilityLabel={t('图片')}
          disabled={isImageLocked}
          className={`-ml-2 h-11 w-11 rounded-full ${isImageLocked ? 'opacity-40' : ''}`}
          onPress={() => void chooseImage()}
          {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
        >
          <Picture
            width={24}
            height={19}
            color={rgbToHex(image ? colors.primary : colors.textMuted)}
          />
        </Button>
        <Text className="text-[13px] leading-[18px] text-text/70">
          {`${text.length}/${MAX_MOMENT_LENGTH}`}
        </Text>
      </View>
    </Animated.View>
  );
}
