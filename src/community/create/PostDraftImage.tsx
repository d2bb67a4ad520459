import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { resolveImageUri } from '@/core/media';
import { ResetSvg, TopicModalCloseIcon } from '@/ui/icons';
import { Button, ImageWithPreview } from '@/ui/kit';

interface DraftImageProps {
  /** The file name of the app's local copy of the image. */
  name: string;
  onPick: () => void;
  onRemove: () => void;
}

/**
 * The image of the draft. If the image cannot be displayed, shows a button to choose another image.
 */
export const PostDraftImage = (props: DraftImageProps) => (
  // The key clears the loading error when another image is chosen.
  <ReplaceableDraftImage key={props.name} {...props} />
);

function ReplaceableDraftImage({ name, onPick, onRemove }: DraftImageProps) {
  const { t } = useTranslation();
  const [hasFailed, setHasFailed] = useState(false);
  return (
    <View className="mt-3 h-32 w-32 overflow-hidden rounded-2xl bg-surface-muted">
      <ImageWithPreview
        source={resolveImageUri(name)}
        contentFit="cover"
        style={{ width: '100%', aspectRatio: 1 }}
        onError={() => setHasFailed(true)}
      />
      {hasFailed ? (
        <Button className="absolute inset-0 flex-col gap-1.5 bg-black/50" onPress={onPick}>
          <ResetSvg size={20} color="#ffffff" />
          <Text className="text-[13px] leading-[18px] text-white">{t('重新上传')}</Text>
        </Button>
      ) : null}
      <Button
        accessibilityLabel={t('删除图片')}
        className="absolute right-0 top-0 h-11 w-11"
        onPress={onRemove}
      >
        <View className="h-6 w-6 items-center justify-center rounded-full bg-black/55">
          <TopicModalCloseIcon width={18} height={18} color="#ffffff" />
        </View>
      </Button>
    </View>
  );
}
