// Empty on phones. The version of this module for browsers lets the space bar press controls.
export {};
