import { onSessionExpired } from '@/core/api';
import { logoutSession } from './signOut/logoutSession';

/** Called once at start-up: a session whose tokens cannot be renewed ends with a sign-out. */
export const startSession = (): void => onSessionExpired(() => logoutSession());
