import { useTranslation } from 'react-i18next';
import type { useCreatorBots } from '@/roles/creators';
import { Button, ListEnd } from '@/ui/kit';

interface NextRolesProps {
  roles: ReturnType<typeof useCreatorBots>;
}

/**
 * The end of the list: a spinner, a button to try again, or a note that there are no more roles.
 */
export function NextRoles({ roles }: NextRolesProps) {
  const { t } = useTranslation();
  if (!roles.isFetchNextPageError || roles.isFetchingNextPage) {
    return <ListEnd isLoading={roles.isFetchingNextPage} hasMore={roles.hasNextPage} />;
  }
  return (
    <Button
      text={t('加载失败，点击重试')}
      className="min-h-11 self-center px-6"
      textClassName="text-[14px] leading-5 text-text/70"
      onPress={() => void roles.fetchNextPage()}
    />
  );
}
