import { formatStatus, initialStatus } from './onlineStatus';

const translate = (key: string) => ({ 在线: 'Online' })[key] ?? key;

test.each([
  ['', undefined, 'Online'],
  ['   ', undefined, 'Online'],
  [' 在線 ', 'Online', 'Online'],
  ['在线', 'Online', 'Online'],
  ['Online', 'Online', 'Online'],
  [' Busy ', 'Busy', 'Busy'],
])('the status "%s" shows %s, and its editor starts with %s', (status, shown, initial) => {
  expect(formatStatus(status, translate)).toBe(shown);
  expect(initialStatus(status, translate)).toBe(initial);
});
