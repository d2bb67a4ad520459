import { useTranslation } from 'react-i18next';
import { ThemedActivityIndicator } from '../shared/ThemedActivityIndicator';
import { ThemedText } from '../ThemedText';

export interface ListFooterProps {
  /** Whether the next page is loading. */
  isLoading?: boolean;
  hasMore?: boolean;
}

/** The last row of a list that loads page by page. */
export function ListFooter({ isLoading, hasMore }: ListFooterProps) {
  const { t } = useTranslation();
  if (isLoading) {
    return (
      <ThemedActivityIndicator size="small" className="py-4" accessibilityLabel={t('加载中...')} />
    );
  }
  return hasMore ? null : (
    <ThemedText type="sm" className="py-4 text-center text-text/70">
      {t('没有更多了')}
    </ThemedText>
  );
}
