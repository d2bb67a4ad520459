import vm from 'node:vm';
import { now, setImmediate, setTimeout } from './node';
import type { Screen } from './screen';
import type { View } from './View';

/*
 * The second JavaScript runtime of a phone, where animations and gestures run. What crosses between
 * the two is copied as the native library copies it, so a worklet sees only what it may see.
 */

type Unpack = (value: object, kind: string) => unknown;

interface UiRuntime {
  Object: ObjectConstructor;
  Array: ArrayConstructor;
  Map: MapConstructor;
  Set: SetConstructor;
  __valueUnpacker: Unpack;
  __remoteFunctionUnpacker: (name: string) => object;
  __callMicrotasks?: () => void;
  [name: string]: unknown;
}

/** A value on its way to the other runtime. */
export class Crossing {
  readonly __serializableRef = true;
  private kept: unknown;
  private isKept = false;

  constructor(
    private readonly make: () => unknown,
    /** The value as the first runtime knows it. */
    public own: unknown,
    private readonly isLasting = false,
  ) {}

  arrive(): unknown {
    if (this.isKept) return this.kept;
    const value = this.make();
    if (this.isLasting) {
      this.kept = value;
      this.isKept = true;
    }
    return value;
  }
}

const arrive = (value: unknown): unknown => (value instanceof Crossing ? value.arrive() : value);

/** Back from the animations' runtime: plain data, in this runtime's own objects. */
function comeBack(value: unknown): unknown {
  if (value instanceof Crossing) return value.own === value ? value : comeBack(value.own);
  if (Array.isArray(value)) return Array.from(value, comeBack);
  if (value && typeof value === 'object' && !('__workletHash' in value)) {
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, comeBack(item)]));
  }
  return value;
}

interface WorkletOptions {
  report: (error: unknown) => void;
  screen: Pick<Screen, 'animate' | 'command' | 'frameOf'>;
}

export function createWorklets({ report, screen }: WorkletOptions) {
  const ui = vm.createContext({}) as unknown as UiRuntime;
  vm.runInContext('globalThis.global = globalThis', ui as never);
  ui.Object = vm.runInContext('Object', ui as never);
  ui.Array = vm.runInContext('Array', ui as never);
  ui.Map = vm.runInContext('Map', ui as never);
  ui.Set = vm.runInContext('Set', ui as never);
  const flags = new Map<string, boolean>();

  const crossing = (value: unknown) => new Crossing(() => value, value);
  const entriesOf = (from: object): [string, unknown][] => Object.entries(from);
  const object = (from: object, isLasting = false) =>
    new Crossing(
      () => {
        const made = new ui.Object() as Record<string, unknown>;
        for (const [key, item] of entriesOf(from)) made[key] = arrive(item);
        return made;
      },
      from,
      isLasting,
    );
  const array = (from: unknown[], isLasting = false) =>
    new Crossing(() => ui.Array.from(from.map(arrive)), from, isLasting);
  const unpacked = (from: object, kind: string) =>
    new Crossing(() => ui.__valueUnpacker(object(from).arrive() as object, kind), from, true);

  /** The first runtime's functions, by what stands for them in the other one. */
  const functions = new WeakMap<object, (...args: unknown[]) => unknown>();
  const remote = (call: (...args: unknown[]) => unknown) =>
    new Crossing(
      () => {
        const guard = ui.__remoteFunctionUnpacker(call.name);
        functions.set(guard, call);
        return guard;
      },
      call,
      true,
    );

  const run = (worklet: Crossing): unknown => (worklet.arrive() as () => unknown)();
  const later = (work: () => void) =>
    setImmediate(() => {
      try {
        work();
      } catch (error) {
        report(error);
      }
    });

  // What the native library puts into the animations' runtime.
  let frame: ((time: number) => void)[] = [];
  const toRn = (target: (...args: unknown[]) => unknown, args?: unknown) => {
    const values = (comeBack(args) as unknown[] | undefined) ?? [];
    later(() => (functions.get(target) ?? target)(...values));
  };
  Object.assign(ui, {
    __RUNTIME_KIND: 2,
    _WORKLET: true,
    _IS_FABRIC: true,
    _toString: String,
    __DEV__: false,
    console,
    performance: { now },
    _log: () => undefined,
    _getAnimationTimestamp: now,
    __customSerializationRegistry: new ui.Array(),
    _createSerializableString: crossing,
    _createSerializableNumber: crossing,
    _createSerializableBoolean: crossing,
    _createSerializableBigInt: crossing,
    _createSerializableUndefined: () => crossing(undefined),
    _createSerializableNull: () => crossing(null),
    _createSerializableArray: (value: unknown[]) => crossing(value),
    _createSerializableHostObject: crossing,
    _createSerializableSynchronizable: crossing,
    _scheduleTimeoutCallback: (delay: number, id: number) =>
      setTimeout(() => later(() => (ui.__runTimeoutCallback as (id: number) => void)?.(id)), delay),
    __nativeRequestAnimationFrame: (call: (time: number) => void) => {
      if (frame.push(call) === 1) {
        setTimeout(() => {
          const calls = frame;
          frame = [];
          later(() => {
            const time = now();
            ui.__frameTimestamp = time;
            calls.forEach((each) => each(time));
            ui.__callMicrotasks?.();
            ui.__frameTimestamp = undefined;
          });
        }, 16);
      }
    },
    // What reanimated adds.
    _updateProps: (changes: { shadowNodeWrapper: { tag: number }; updates: object }[]) =>
      changes.forEach(({ shadowNodeWrapper, updates }) =>
        screen.animate(shadowNodeWrapper.tag, comeBack(updates) as Record<string, unknown>),
      ),
    _maybeFlushUIUpdatesQueue: () => undefined,
    _setGestureState: () => undefined,
    _measure: (view: View) => {
      const { x, y, width, height } = screen.frameOf(view);
      return object({ x, y, width, height, pageX: x, pageY: y }).arrive();
    },
    _dispatchCommand: (view: View, name: string, args: unknown[]) =>
      screen.command(view, name, comeBack(args) as unknown[]),
    _obtainProp: () => undefined,
    _notifyAboutProgress: () => undefined,
    _notifyAboutEnd: () => undefined,
  });

  const host = {
    /** What the library runs first in its runtime: of each piece the code, its place and its map. */
    loadUnpackers: (...pieces: string[]) =>
      pieces.forEach((code, i) => i % 3 === 0 && vm.runInContext(`(${code})()`, ui as never)),
    createSerializableString: crossing,
    createSerializableNumber: crossing,
    createSerializableBoolean: crossing,
    createSerializableBigInt: crossing,
    createSerializableUndefined: () => crossing(undefined),
    createSerializableNull: () => crossing(null),
    createSerializableHostObject: crossing,
    createSerializableTurboModuleLike: (props: object) => object(props),
    createSerializableObject: object,
    createSerializableArray: array,
    createSerializableMap: (keys: unknown[], values: unknown[]) =>
      new Crossing(() => new ui.Map(keys.map((key, i) => [arrive(key), arrive(values[i])])), keys),
    createSerializableSet: (values: unknown[]) =>
      new Crossing(() => new ui.Set(values.map(arrive)), values),
    createSerializableError: (name: string, message: string) =>
      crossing(Object.assign(new Error(message), { name })),
    createSerializableRegExp: (pattern: string, flags: string) =>
      crossing(new RegExp(pattern, flags)),
    createSerializableArrayBuffer: crossing,
    createSerializableArrayBufferView: (_type: string, buffer: ArrayBuffer) => crossing(buffer),
    createSerializableInitializer: (from: object) => unpacked(from, 'Handle'),
    createSerializableNonWorkletFunction: remote,
    createSerializableWorklet: (from: object) => unpacked(from, 'Worklet'),
    // A value that lives in the animations' runtime, with a handle here.
    createShareable: (_id: number, first: unknown, isNow: boolean, host: unknown) => {
      const unpack = () =>
        (ui.__shareableHostUnpacker as (...args: unknown[]) => unknown)(
          arrive(first),
          arrive(host),
        );
      const handle = new Crossing(unpack, undefined, true);
      handle.own = handle;
      if (isNow) handle.arrive();
      return handle;
    },
    createCustomSerializable: crossing,
    registerCustomSerializable: () => undefined,
    scheduleOnUI: (worklets: Crossing) =>
      void later(() => {
        (worklets.own as Crossing[]).forEach(run);
        ui.__callMicrotasks?.();
      }),
    runOnUISync: (worklet: Crossing) => comeBack(run(worklet)),
    createWorkletRuntime: () => ({}),
    scheduleOnRuntime: () => undefined,
    runOnRuntimeSync: () => undefined,
    scheduleOnRuntimeWithId: (_id: number, worklet: Crossing) => void later(() => run(worklet)),
    runOnRuntimeSyncWithId: (_id: number, worklet: Crossing) => comeBack(run(worklet)),
    reportFatalErrorOnJS: (message: string) => report(new Error(message)),
    createSynchronizable: (value: unknown) => ({ __synchronizableRef: true, value }),
    synchronizableGetDirty: (from: { value: unknown }) => arrive(from.value),
    synchronizableGetBlocking: (from: { value: unknown }) => arrive(from.value),
    synchronizableSetBlocking: (to: { value: unknown }, value: unknown) => {
      to.value = comeBack(value);
    },
    synchronizableLock: () => undefined,
    synchronizableUnlock: () => undefined,
    getStaticFeatureFlag: () => false,
    setDynamicFeatureFlag: (name: string, value: boolean) => void flags.set(name, value),
    getUIRuntimeHolder: () => ({}),
    getUISchedulerHolder: () => ({}),
  };
  ui.__workletsModuleProxy = {
    ...host,
    createSerializableLEGACY: crossing,
    scheduleOnRN: toRn,
    handlePromise: (settle: typeof toRn, value: unknown) => toRn(settle as never, [value]),
  };
  /** Calls a worklet in its own runtime with what has happened, after all that was asked of it before. */
  const call = (worklet: Crossing, time: number, event: object): void => {
    later(() => {
      (worklet.arrive() as (time: number, event: unknown) => void)(time, object(event).arrive());
      ui.__callMicrotasks?.();
    });
  };
  return { host, call };
}
