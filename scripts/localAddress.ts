import { networkInterfaces } from 'node:os';

/** Networks that programs make for themselves on this computer. */
const INNER = /^(docker|br-|veth|virbr|vmnet|vboxnet|utun|tun|tap|bridge)/;
/** What homes and offices use among themselves. */
const HOME = /^(192\.168|10|172\.(1[6-9]|2\d|3[01]))\./;

/** This computer's address for a phone beside it. */
export function findLocalAddress(interfaces = networkInterfaces()): string | undefined {
  const found = Object.entries(interfaces)
    .filter(([name]) => !INNER.test(name))
    .flatMap(([, addresses = []]) => addresses)
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);
  return found.find((address) => HOME.test(address)) ?? found[0];
}
