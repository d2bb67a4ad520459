import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { Button } from '../Button';
import { ThemedText } from '../ThemedText';

interface EmptyStateProps {
  /** An illustration above the title. */
  pic?: ReactNode;
  title?: string;
  titleClassName?: string;
  description?: string;
  hideDescription?: boolean;
  /** A button below the text. */
  action?: { text: string; onPress: () => void };
}

export function EmptyState({
  pic,
  title,
  titleClassName,
  description,
  hideDescription,
  action,
}: EmptyStateProps) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 items-center justify-center px-8 py-6">
      {pic}
      <ThemedText className={cn('mt-4 text-center font-medium text-text/80', titleClassName)}>
        {title || t('暂无内容')}
      </ThemedText>
      {hideDescription ? null : (
        <ThemedText type="sm" className="mt-2 text-center font-medium text-text/70">
          {description || t('还没有任何内容')}
        </ThemedText>
      )}
      {action ? (
        <Button
          text={action.text}
          className="mt-5 min-h-11 rounded-full bg-primary/20 px-6"
          textClassName="text-[15px] leading-5 text-text"
          onPress={action.onPress}
        />
      ) : null}
    </View>
  );
}
