import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { EmptyState } from '../shared/EmptyState';

const emptyContent = require('../../../../assets/images/empty-content.png') as number;

interface DiscoverRoleEmptyStateProps {
  description?: string;
  /** A picture of the bundle, 113 by 86 points. */
  imageSource?: number;
  textClassName?: string;
}

/** Stands in for a role, or for a list, that cannot be shown, a little above the middle. */
export function DiscoverRoleEmptyState({
  description,
  imageSource = emptyContent,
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
