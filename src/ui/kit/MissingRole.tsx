import { useTranslation } from 'react-i18next';
import { LostPicture } from '../pictures/LostPicture';
import { Navbar } from './Navbar';
import { EmptyState } from './shared/EmptyState';

/** In the place of a role's screen when the role is gone, or never was. */
export function MissingRole() {
  const { t } = useTranslation();
  return (
    <>
      <Navbar transparent />
      <EmptyState pic={<LostPicture />} title={t('该角色已删除')} hideDescription />
    </>
  );
}
