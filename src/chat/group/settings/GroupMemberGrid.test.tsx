import { fireEvent, render, screen } from '@testing-library/react-native';
import type { GroupMember } from '@/model';
import { GroupMemberGrid } from './GroupMemberGrid';

jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: { name: 'Robin' } }) }));

test.each([
  ['whose members are not loaded', 0, false, false],
  ['whose roles were all deleted', 0, true, true],
  ['with fewer than five members', 4, true, true],
  ['that is full', 5, true, false],
])('the button to invite roles to a group %s', (_, count, areKnown, hasRoom) => {
  const members = Array.from({ length: count }, (__, i): GroupMember => ({
    roleId: `role-${i}`,
    name: `Role ${i}`,
  }));
  const onInvite = jest.fn();
  render(<GroupMemberGrid members={members} areMembersLoaded={areKnown} onInvite={onInvite} />);
  const invite = screen.queryByRole('button', { name: 'Invite' });
  if (invite) fireEvent.press(invite);
  expect(onInvite).toHaveBeenCalledTimes(hasRoom ? 1 : 0);
});
