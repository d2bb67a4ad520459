import { toast } from '@/platform/toast';
import { createContact } from '../save/createContact';
import type { RoleEditorSettings } from '../rules';
import { saveRole } from './saveRole';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('../save/createContact', () => ({ createContact: jest.fn(async () => true) }));

beforeEach(() => jest.clearAllMocks());

test.each([
  ['was accepted', true],
  ['was refused or could not be checked', false],
])('a save with a new avatar that %s', async (_, isAvatarAccepted) => {
  const role: RoleEditorSettings = { id: 'r', name: 'Noa', gender: 'female', creatorName: 'Robin' };
  const draft = { settings: role, baseline: role, dirty: true };
  const steps: string[] = [];
  const isSaved = await saveRole(
    {
      isCreate: true,
      agreedToTerms: false,
      getDraft: () => draft,
      getAvatarCheck: async () => isAvatarAccepted,
      reviewRole: async (settings) => ({ approved: true, settings }),
      groupUpdates: {
        refreshGroupAvatarsForContact: jest.fn(),
        refreshGroupMembersForContact: jest.fn(),
      },
    },
    { isOpen: () => true, onStep: (step) => steps.push(step) },
  );
  expect(isSaved).toBe(isAvatarAccepted);
  expect(createContact).toHaveBeenCalledTimes(isAvatarAccepted ? 1 : 0);
  expect(toast.success).toHaveBeenCalledTimes(isAvatarAccepted ? 1 : 0);
  expect(steps).toEqual(['checkingAvatar', ...(isAvatarAccepted ? ['reviewing', 'storing'] : [])]);
});
