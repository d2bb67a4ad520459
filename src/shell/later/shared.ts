/** Empty as written: a web build puts here what several areas share. */
export {};
