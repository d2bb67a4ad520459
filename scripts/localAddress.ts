import { networkInterfaces } from 'node:os';

/** Virtual networks for containers, virtual machines and VPNs. */
const VIRTUAL_NETWORK_INTERFACE_PATTERN =
  /^(docker|br-|veth|virbr|vmnet|vboxnet|utun|tun|tap|bridge)/;
/** Private IPv4 ranges (RFC 1918). */
const PRIVATE_IP_ADDRESS_PATTERN = /^(192\.168|10|172\.(1[6-9]|2\d|3[01]))\./;

/**
 * Returns this computer's IP address on the local network, at which phones can reach the backend.
 */
export function findLanIpAddress(interfaces = networkInterfaces()): string | undefined {
  const found = Object.entries(interfaces)
    .filter(([name]) => !VIRTUAL_NETWORK_INTERFACE_PATTERN.test(name))
    .flatMap(([, addresses = []]) => addresses)
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);
  return found.find((address) => PRIVATE_IP_ADDRESS_PATTERN.test(address)) ?? found[0];
}
