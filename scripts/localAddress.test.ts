import { findLanIpAddress } from './localAddress';

const on = (address: string, internal = false) =>
  [{ address, internal, family: 'IPv4' }] as ReturnType<
    typeof import('node:os').networkInterfaces
  >[string];

test.each([
  [
    'prefers the local network to the loopback address',
    { lo: on('127.0.0.1', true), wlan0: on('192.168.1.20') },
    '192.168.1.20',
  ],
  ['ignores container networks', { docker0: on('172.17.0.1'), en0: on('10.0.0.5') }, '10.0.0.5'],
  ['prefers private addresses', { en1: on('100.64.0.9'), en0: on('10.0.0.5') }, '10.0.0.5'],
  ['returns nothing without a network', { lo: on('127.0.0.1', true) }, undefined],
])('findLanIpAddress: %s', (_, interfaces, address) => {
  expect(findLanIpAddress(interfaces)).toBe(address);
});
