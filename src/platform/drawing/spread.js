/** For libraries that were built for browsers without an object spread, all day long. */
module.exports = Object.assign;
