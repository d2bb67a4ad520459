import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ThemedText } from '../ThemedText';

export interface EmptyStateProps {
  pic?: ReactNode;
  title?: string;
  description?: string;
  hideDescription?: boolean;
}

/** What a list shows while there is nothing in it. */
export function EmptyState({ pic, title, description, hideDescription }: EmptyStateProps) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 items-center justify-center px-8">
      {pic}
      <ThemedText className="mt-4 text-center font-medium text-text/80">
        {title || t('暂无内容')}
      </ThemedText>
      {hideDescription ? null : (
        <ThemedText type="sm" className="mt-2 text-center font-medium text-text-muted">
          {description || t('还没有任何内容')}
        </ThemedText>
      )}
    </View>
  );
}
