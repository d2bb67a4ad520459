import { networkInterfaces } from 'node:os';

/** Virtual networks for containers, virtual machines and VPNs. */
const VIRTUAL_INTERFACE = /^(docker|br-|veth|virbr|vmnet|vboxnet|utun|tun|tap|bridge)/;
/** Private IPv4 ranges (RFC 1918). */
const PRIVATE_ADDRESS = /^(192\.168|10|172\.(1[6-9]|2\d|3[01]))\./;

/** Returns this computer's address in the local network, for phones. */
export function findLocalAddress(interfaces = networkInterfaces()): string | undefined {
  const found = Object.entries(interfaces)
    .filter(([name]) => !VIRTUAL_INTERFACE.test(name))
    .flatMap(([, addresses = []]) => addresses)
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);
  return found.find((address) => PRIVATE_ADDRESS.test(address)) ?? found[0];
}
