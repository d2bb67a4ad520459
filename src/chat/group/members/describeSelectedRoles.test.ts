import { describeSelectedRoles } from './describeSelectedRoles';
import { EVERYONE_OPTION } from './toggleFriend';

const mia = { id: 'mia', name: 'Mia' };
const leo = { id: 'leo', name: 'Leo' };
const group = { id: 'g', title: 'Friends' };

test.each([
  ['single roles', [leo], [mia, leo], 'leo', group],
  ['everyone', [EVERYONE_OPTION], [mia, leo], 'mia,leo', { id: 'mia,leo', title: 'Mia、Leo' }],
  ['everyone before the members are loaded', [EVERYONE_OPTION], [], '', group],
])('analytics describe %s', (_, selection, offered, content, group_info) => {
  expect(describeSelectedRoles(selection, offered, group)).toEqual({
    content_info: { content },
    group_info,
  });
});
