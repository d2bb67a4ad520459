import { findLocalAddress } from './localAddress';

const on = (address: string, internal = false) =>
  [{ address, internal, family: 'IPv4' }] as ReturnType<
    typeof import('node:os').networkInterfaces
  >[string];

test.each([
  ['in the home network', { lo: on('127.0.0.1', true), wlan0: on('192.168.1.20') }, '192.168.1.20'],
  ['not in that of containers', { docker0: on('172.17.0.1'), en0: on('10.0.0.5') }, '10.0.0.5'],
  [
    'rather at home than at the provider',
    { en1: on('100.64.0.9'), en0: on('10.0.0.5') },
    '10.0.0.5',
  ],
  ['nowhere', { lo: on('127.0.0.1', true) }, undefined],
])('where a phone finds this computer: %s', (_, interfaces, address) => {
  expect(findLocalAddress(interfaces)).toBe(address);
});
