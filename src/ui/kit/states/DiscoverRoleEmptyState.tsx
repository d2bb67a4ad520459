import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { EmptyState } from '../shared/EmptyState';

const defaultImage = require('../../../../assets/images/empty-content.png') as number;

interface DiscoverRoleEmptyStateProps {
  description?: string;
  /** A bundled image, which is shown with a size of 113 by 86 points. */
  imageSource?: number;
  textClassName?: string;
}

/** An error message with an image, for a role or a list that cannot be loaded. */
export function DiscoverRoleEmptyState({
  description,
  imageSource = defaultImage,
  textClassName,
}: DiscoverRoleEmptyStateProps) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 pb-24">
      <EmptyState
        pic={
          <Image source={imageSource} style={{ width: 113, height: 86 }} accessibilityLabel="" />
        }
        title={description ?? t('网络开小差了，请刷新重试')}
        titleClassName={textClassName}
        hideDescription
      />
    </View>
  );
}
