import { now } from './node';
import type { SimulatedScreen } from './screen';
import type { SimulatedView } from './SimulatedView';
import type { SerializedWorkletValue, simulateAnimationThread } from './worklets';

interface EventHandler {
  worklet: SerializedWorkletValue;
  event: string;
  /** Tag of the view whose events are handled, or -1 for all views. */
  tag: number;
}

/**
 * Simulates the native code of Reanimated, which sends the events of views to Reanimated's own
 * JavaScript runtime.
 */
export function simulateReanimated(
  screen: SimulatedScreen,
  { call }: Pick<ReturnType<typeof simulateAnimationThread>, 'call'>,
) {
  const handlers = new Map<number, EventHandler>();
  let last = 0;
  screen.tree.listeners.add(({ tag }: SimulatedView, type: string, payload: object) => {
    const event = type.replace(/^top/, 'on');
    for (const handler of [...handlers.values()]) {
      if (handler.event !== event || (handler.tag !== -1 && handler.tag !== tag)) continue;
      call(handler.worklet, now(), { ...payload, eventName: event });
    }
  });
  const calls: Record<string, unknown> = {
    getSettledUpdates: () => [],
    registerEventHandler: (worklet: SerializedWorkletValue, event: string, tag: number) => {
      handlers.set(++last, { worklet, event, tag });
      return last;
    },
    unregisterEventHandler: (id: number) => void handlers.delete(id),
  };
  return new Proxy(calls, { get: (_, name) => calls[String(name)] ?? (() => -1) });
}
