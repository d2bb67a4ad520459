import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { TopicModalCloseIcon } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { getMomentImageUri } from '../store';

/** The image's width divided by its height. Used until the image has loaded. */
const INITIAL_ASPECT_RATIO = 0.75;
const MAX_HEIGHT = 540;
/**
 * The min height of the image. Leaves enough space for the delete button, even if the image is very
 * wide.
 */
const MIN_HEIGHT = 56;

interface DraftImageProps {
  /** The name of a local file, or the URL of an uploaded image. */
  image: string;
  width: number;
  /** If omitted, the image cannot be removed. */
  onRemove?: () => void;
}

/** The image of a draft, in its real aspect ratio. */
export const MomentDraftImage = (props: DraftImageProps) => (
  // The key resets the aspect ratio when the user chooses another image.
  <RemovableImage key={props.image} {...props} />
);

function RemovableImage({ image, width, onRemove }: DraftImageProps) {
  const { t } = useTranslation();
  const [aspectRatio, setAspectRatio] = useState(INITIAL_ASPECT_RATIO);
  const height = Math.max(MIN_HEIGHT, Math.min(width / aspectRatio, MAX_HEIGHT));
  return (
    <View
      className="mt-4 overflow-hidden rounded-[20px] bg-surface-muted"
      style={{ width, height }}
    >
      <Image
        source={getMomentImageUri(image)}
        accessibilityLabel=""
        contentFit="cover"
        style={{ width: '100%', height: '100%' }}
        onLoad={({ source }) => {
          if (source.width > 0 && source.height > 0) setAspectRatio(source.width / source.height);
        }}
      />
      {onRemove ? (
        <Button
          accessibilityLabel={t('删除图片')}
          className="absolute right-1.5 top-1.5 h-11 w-11"
          onPress={onRemove}
        >
          <View className="h-7 w-7 items-center justify-center rounded-full bg-black/55">
            <TopicModalCloseIcon width={20} height={20} color="#ffffff" />
          </View>
        </Button>
      ) : null}
    </View>
  );
}
