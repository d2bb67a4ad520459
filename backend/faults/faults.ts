/** Something that goes wrong on purpose, so that tests see how the app takes it. */
export interface Fault {
  /** A path in which "*" stands for anything, such as "/v1/ai/*". */
  path: string;
  method?: string;
  /** How many requests it hits; 1 when not given, 0 for all. */
  times?: number;
  /** Milliseconds before anything happens. */
  delay?: number;
  /** Answers with this status and body, and nothing is done. */
  status?: number;
  body?: unknown;
  /** The work is done, but the connection is cut instead of an answer. */
  loseAnswer?: boolean;
}

export interface Faults {
  add(fault: Fault): void;
  clear(): void;
  /** The fault that hits this request, counted off. */
  take(method: string, path: string): Fault | undefined;
}

export function createFaults(initial: Fault[] = []): Faults {
  let pending: { fault: Fault; pattern: RegExp; left: number }[] = [];

  const add = (fault: Fault) => {
    const pattern = fault.path.split('*').map(escapePattern).join('.*');
    pending.push({ fault, pattern: new RegExp(`^${pattern}$`), left: fault.times ?? 1 });
  };
  initial.forEach(add);

  return {
    add,
    clear: () => {
      pending = [];
    },
    take: (method, path) => {
      const hit = pending.find(
        ({ fault, pattern }) => pattern.test(path) && (fault.method ?? method) === method,
      );
      if (hit && hit.left > 0 && --hit.left === 0) pending = pending.filter((one) => one !== hit);
      return hit?.fault;
    },
  };
}

const escapePattern = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');
