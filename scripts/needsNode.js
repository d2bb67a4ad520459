// Runs before everything else and on any version of Node, so use old syntax and no packages.
var needed = parseInt(require('../package.json').engines.node.replace(/\D+/, ''), 10);

if (parseInt(process.versions.node, 10) < needed) {
  console.error('Ombrin needs Node ' + needed + '. This is Node ' + process.versions.node + '.');
  process.exit(1);
}
