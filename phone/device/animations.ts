import type { NativeValue } from './NativeValue';
import { setTimeout } from './node';

const doNothing = () => undefined;

/**
 * Simulates the native code of React Native's `Animated`. Animations jump to their end after their
 * duration, without steps in between.
 */
export function simulateAnimations(): object {
  const values = new Map<number, number>();
  const callbacks = new Map<number, (result: object) => void>();
  const finish = (id: number, finished: boolean, value = 0) => {
    const end = callbacks.get(id);
    callbacks.delete(id);
    end?.({ finished, value });
  };
  const methods: Record<string, (...args: NativeValue[]) => unknown> = {
    addListener: doNothing,
    removeListeners: doNothing,
    createAnimatedNode: (tag: number, { value = 0 }) => void values.set(tag, value),
    setAnimatedNodeValue: (tag: number, value: number) => void values.set(tag, value),
    getValue: (tag: number, answer: (value: number) => void) => answer(values.get(tag) ?? 0),
    startAnimatingNode: (
      id: number,
      tag: number,
      config: NativeValue,
      end: (result: object) => void,
    ) => {
      const { frames, toValue, iterations = 1 } = config;
      callbacks.set(id, end);
      if (iterations === -1) return;
      setTimeout(
        () => {
          values.set(tag, toValue ?? 0);
          finish(id, true, toValue);
        },
        ((frames?.length ?? 20) * iterations * 1000) / 60,
      );
    },
    stopAnimation: (id: number) => finish(id, false),
  };
  return new Proxy(methods, {
    get: (_, name) =>
      name === 'queueAndExecuteBatchedOperations'
        ? undefined
        : (methods[String(name)] ?? doNothing),
  });
}
