import { useTranslation } from 'react-i18next';
import { EmptyState } from '../shared/EmptyState';
import { ErrorPicture } from '../../pictures/ErrorPicture';
import { OfflinePicture } from '../../pictures/OfflinePicture';

interface ErrorStateProps {
  onRetry: () => void;
  /** Nobody answered; else something went wrong. */
  isOffline?: boolean;
  title?: string;
  description?: string;
}

/** Stands in for what could not be loaded, and offers to try again. */
export function ErrorState({ onRetry, isOffline, title, description }: ErrorStateProps) {
  const { t } = useTranslation();
  return (
    <EmptyState
      pic={isOffline ? <OfflinePicture /> : <ErrorPicture />}
      title={title ?? t(isOffline ? '网络错误' : '加载失败')}
      description={description ?? (isOffline ? t('网络连接失败，请检查网络后重试') : undefined)}
      hideDescription={!description && !isOffline}
      action={{ text: t('重试'), onPress: onRetry }}
    />
  );
}
