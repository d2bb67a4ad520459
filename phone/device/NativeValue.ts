// eslint-disable-next-line @typescript-eslint/no-explicit-any -- what crosses between the app and the phone is of all kinds
export type NativeValue = any;
