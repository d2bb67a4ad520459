import { useTranslation } from 'react-i18next';
import { LostPicture } from '../pictures/LostPicture';
import { Navbar } from './Navbar';
import { EmptyState } from './shared/EmptyState';

/** Shown instead of a role's screen if the role was deleted or never existed. */
export function MissingRole() {
  const { t } = useTranslation();
  return (
    <>
      <Navbar transparent />
      <EmptyState pic={<LostPicture />} title={t('该角色已删除')} hideDescription />
    </>
  );
}
