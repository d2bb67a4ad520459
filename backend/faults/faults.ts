/** A failure that tests cause on purpose, to see how the app handles it. */
export interface SimulatedFault {
  /** A path in which "*" matches anything, such as "/v1/ai/*". */
  path: string;
  method?: string;
  /** Number of affected requests. Default: 1. The value 0 affects all requests. */
  times?: number;
  /** Delay in milliseconds before the request is handled. */
  delay?: number;
  /** Responds with this status and `body` without handling the request. */
  status?: number;
  body?: unknown;
  /** Handles the request, but closes the connection instead of responding. */
  loseAnswer?: boolean;
}

export interface SimulatedFaultRegistry {
  add(fault: SimulatedFault): void;
  clear(): void;
  /** Returns the fault for this request, if any, and counts the fault as used. */
  take(method: string, path: string): SimulatedFault | undefined;
}

export function createSimulatedFaultRegistry(
  initial: SimulatedFault[] = [],
): SimulatedFaultRegistry {
  let activeFaults: { fault: SimulatedFault; pattern: RegExp; remainingCount: number }[] = [];

  const add = (fault: SimulatedFault) => {
    const pattern = fault.path.split('*').map(escapeRegExpExceptAsterisk).join('.*');
    activeFaults.push({
      fault,
      pattern: new RegExp(`^${pattern}$`),
      remainingCount: fault.times ?? 1,
    });
  };
  initial.forEach(add);

  return {
    add,
    clear: () => {
      activeFaults = [];
    },
    take: (method, path) => {
      const match = activeFaults.find(
        ({ fault, pattern }) => pattern.test(path) && (fault.method ?? method) === method,
      );
      // A fault with the initial count 0 affects all requests and never ends. Other faults end when
      // their count reaches 0.
      if (match && match.remainingCount > 0) {
        match.remainingCount -= 1;
        if (match.remainingCount === 0) {
          activeFaults = activeFaults.filter((other) => other !== match);
        }
      }
      return match?.fault;
    },
  };
}

const escapeRegExpExceptAsterisk = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');
