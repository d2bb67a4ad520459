import { useTranslation } from 'react-i18next';
import { Button, ListFooter } from '@/ui/kit';

interface RoleListEndProps {
  isLoading: boolean;
  hasFailed: boolean;
  hasMore: boolean;
  onRetry: () => void;
}

/** The end of the list: a spinner, a retry button, or a note that there are no more roles. */
export function RoleListEnd({ isLoading, hasFailed, hasMore, onRetry }: RoleListEndProps) {
  const { t } = useTranslation();
  if (isLoading || !hasFailed) return <ListFooter isLoading={isLoading} hasMore={hasMore} />;
  return (
    <Button
      text={t('加载失败，点击重试')}
      className="min-h-11 self-center px-6"
      textClassName="text-[14px] leading-5 text-text/70"
      onPress={onRetry}
    />
  );
}
