import type { useContact } from '@/roles/contacts';

/** What changes roles and moments. */
export type RoleWriters = Pick<
  ReturnType<typeof useContact>,
  'updateContact' | 'addMoment' | 'likeMoment' | 'commentMoment'
>;
