// Does nothing on phones. Browsers use the module for the web.
export {};
