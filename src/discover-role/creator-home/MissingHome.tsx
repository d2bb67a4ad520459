import { useTranslation } from 'react-i18next';
import { EmptyState, LoadingState } from '@/ui/kit';
import { ErrorPicture, OfflinePicture } from '@/ui/pictures';

interface MissingHomeProps {
  isLoading: boolean;
  isOffline: boolean;
  reload: () => void;
}

/** Stands where the roles will be: they are on their way, or did not come. */
export function MissingHome({ isLoading, isOffline, reload }: MissingHomeProps) {
  const { t } = useTranslation();
  if (isLoading) return <LoadingState />;
  return (
    <EmptyState
      pic={isOffline ? <OfflinePicture /> : <ErrorPicture />}
      title={t('加载失败')}
      hideDescription
      action={{ text: t('请重新加载'), onPress: reload }}
    />
  );
}
