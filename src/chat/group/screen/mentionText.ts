import type { PickedRole } from '@/model';
import { EVERYONE } from '../members/toggleFriend';

/** What stands in the text for those who were picked. */
export const toMentionText = (picked: readonly PickedRole[]): string =>
  picked.some(({ id }) => id === EVERYONE.id)
    ? `@${EVERYONE.name} `
    : picked.map(({ name }) => `@${name} `).join('');
