import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { Picture } from '@/ui/icons';
import { Button, DANGER_TEXT_CLASS, ThemedSwitch } from '@/ui/kit';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';
import { COMMUNITY_POST_MAX_LENGTH } from './PostField';

interface PostComposerBarProps {
  textLength: number;
  /** Whether the AI will write comments on the post. */
  hasAiComments: boolean;
  onToggleComments: (isOn: boolean) => void;
  /** Omitted if the draft already has an image. */
  onPickImage?: () => void;
}

export function PostComposerBar({
  textLength,
  hasAiComments,
  onToggleComments,
  onPickImage,
}: PostComposerBarProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  return (
    <>
      <Text
        className={cn(
          'px-4 py-1 text-right text-[13px] leading-[18px]',
          textLength >= COMMUNITY_POST_MAX_LENGTH ? DANGER_TEXT_CLASS : 'text-text/70',
        )}
      >
        {`${textLength}/${COMMUNITY_POST_MAX_LENGTH}`}
      </Text>
      <View
        className="flex-row items-center gap-2 border-t border-text/10 px-4 pt-1"
        style={{ paddingBottom: Math.max(bottom, 10) }}
      >
        <Text className="shrink text-[14px] leading-5 text-text">{t('开启自动生成留言')}</Text>
        <ThemedSwitch
          accessibilityLabel={t('开启自动生成留言')}
          value={hasAiComments}
          onValueChange={onToggleComments}
        />
        {onPickImage ? (
          <>
            <View className="h-5 w-px bg-text/20" />
            <Button
              accessibilityLabel={t('选择图片')}
              className="h-11 w-11"
              onPress={onPickImage}
              {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
            >
              <Picture width={24} height={19} />
            </Button>
          </>
        ) : null}
      </View>
    </>
  );
}
