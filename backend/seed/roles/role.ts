import type { BotFields } from '../../bots/botRecord';

/**
 * A role that comes with the backend. The first paragraph of its persona tells of its life, in
 * sentences that the built-in companion can say of itself; what follows is for real models.
 */
export type DemoRole = BotFields & { nickname: string; greeting: string; persona: string };

export const picture = (name: string) => `/storage/demo/${name}.jpg`;
