import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useIsOnline } from '@/core/query/network';
import { ErrorIllustration } from '../../illustrations/ErrorIllustration';
import { OfflineIllustration } from '../../illustrations/OfflineIllustration';
import { EmptyState } from '../shared/EmptyState';

interface ErrorStateProps {
  onRetry: () => void;
  /**
   * Set this to show a connection error even if the device is online, for example because the
   * server cannot be reached.
   */
  isOffline?: boolean;
  title?: string;
  description?: string;
  /** Replaces the default image. */
  pic?: ReactNode;
}

/** Shown instead of content that could not be loaded, with a button to try again. */
export function ErrorState({ onRetry, title, description, pic, ...stateProps }: ErrorStateProps) {
  const { t } = useTranslation();
  const isOnline = useIsOnline();
  const isOffline = stateProps.isOffline || !isOnline;
  return (
    <EmptyState
      pic={pic ?? (isOffline ? <OfflineIllustration /> : <ErrorIllustration />)}
      title={title ?? t(isOffline ? '网络错误' : '加载失败')}
      description={description ?? (isOffline ? t('网络连接失败，请检查网络后重试') : undefined)}
      hideDescription={!description && !isOffline}
      action={{ text: t('重试'), onPress: onRetry }}
    />
  );
}
