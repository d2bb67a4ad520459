import { useTranslation } from 'react-i18next';
import { NotFoundIllustration } from '../illustrations/NotFoundIllustration';
import { Navbar } from './Navbar';
import { EmptyState } from './shared/EmptyState';

/** Shown instead of a role's screen if the role was deleted or never existed. */
export function RoleNotFound() {
  const { t } = useTranslation();
  return (
    <>
      <Navbar transparent />
      <EmptyState pic={<NotFoundIllustration />} title={t('该角色已删除')} hideDescription />
    </>
  );
}
