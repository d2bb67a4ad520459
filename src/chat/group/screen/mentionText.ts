import type { PickedRole } from '@/model';

/** By this name everybody in a group is mentioned, in every language. */
export const EVERYONE_NAME = '所有人';

/** What stands in the text for those who were picked. */
export const toMentionText = (picked: readonly PickedRole[], everyoneId: string): string =>
  picked.some(({ id }) => id === everyoneId)
    ? `@${EVERYONE_NAME} `
    : picked.map(({ name }) => `@${name} `).join('');
