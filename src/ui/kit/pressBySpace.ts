// Phones press every kind of control alike; browsers need the module beside this one.
export {};
