import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text, TextInput, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { useProfile } from '@/core/profile';
import { Picture } from '@/ui/icons';
import {
  Avatar,
  Button,
  goBackOrToTabs,
  Navbar,
  useAppWidth,
  useKeyboardSpace,
  useLengthLimit,
} from '@/ui/kit';
import { keepFocusProps } from '@/ui/kit/keepFocusProps';
import { rgbToHex, useTheme } from '@/ui/theme';
import { MomentDraftImage } from './MomentDraftImage';
import { isDraftEmpty } from './momentDraft';
import { useMomentDraft } from './useMomentDraft';
import { usePosting } from './usePosting';

const MAX_MOMENT_LENGTH = 280;
/**
 * The total width of the avatar, the gap beside the avatar, and the screen's padding. The text gets
 * the rest of the width.
 */
const WIDTH_BESIDE_TEXT = 90;

const FIELD_CLASS = 'py-2.5 text-[17px] leading-6';

/** The screen for writing a moment. The draft is kept if the user leaves. */
export function CreateMoment() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { name, avatar } = useProfile().profile;
  const textWidth = useAppWidth() - WIDTH_BESIDE_TEXT;
  const { content, isAddingImage, setText, chooseImage, removeImage } = useMomentDraft();
  const { text, image } = content;
  const { isPosting, post } = usePosting(content);
  const hint = t('分享你的想法...');
  const isImageLocked = isPosting || isAddingImage;
  const canPost = !isDraftEmpty(content) && !isImageLocked;
  useEffect(() => sensorTrack.pageView(), []);

  return (
    <Animated.View className="flex-1 bg-surface" style={useKeyboardSpace(bottom)}>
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
            disabled={!canPost}
            className="min-h-9 self-center rounded-full px-[18px]"
            textClassName="text-[15px] leading-5"
            onPress={() => void post()}
          />
        }
      />
      <ScrollView
        className="flex-1"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="flex-row gap-[14px] px-4 pb-6 pt-3"
      >
        <Avatar uri={avatar} size={44} name={name} />
        <View style={{ width: textWidth }}>
          <View className="min-h-11">
            {/*
             * In browsers, text fields do not grow with their text, so an invisible copy of the
             * text sets the height.
             */}
            <Text
              aria-hidden
              className={`opacity-0 ${FIELD_CLASS}`}
            >{`${text || hint}\u200b`}</Text>
            <TextInput
              autoFocus
              multiline
              scrollEnabled={false}
              editable={!isPosting}
              {...useLengthLimit({
                value: text,
                maxLength: MAX_MOMENT_LENGTH,
                onChangeText: setText,
              })}
              placeholder={hint}
              placeholderTextColor={rgbToHex(colors.textMuted)}
              accessibilityLabel={hint}
              className={`absolute inset-0 h-full w-full text-text outline-none ${FIELD_CLASS}`}
            />
          </View>
          {image ? (
            <MomentDraftImage
              image={image}
              width={textWidth}
              onRemove={isImageLocked ? undefined : removeImage}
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
          {...keepFocusProps}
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
