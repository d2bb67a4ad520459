import { useTranslation } from 'react-i18next';
import { ThemedActivityIndicator } from '../shared/ThemedActivityIndicator';
import { ThemedText } from '../ThemedText';

export interface ListEndProps {
  /** The next page is on its way. */
  isLoading?: boolean;
  hasMore?: boolean;
}

/** What follows the last row of a list that loads by pages. */
export function ListEnd({ isLoading, hasMore }: ListEndProps) {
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
