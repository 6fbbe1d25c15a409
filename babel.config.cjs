// Babel drops class fields that have no value; TypeScript and the tests keep them, and the stores need them.
const keepFields = ({types: t}) => ({
  visitor: {
    Class({node}, {filename}) {
      if (filename.includes('node_modules')) return
      for (const field of node.body.body)
        if (field.type === 'ClassProperty' && !field.value && !field.declare && !field.abstract)
          Object.assign(field, {value: t.identifier('undefined'), definite: false})
    },
  },
})

module.exports = api => {
  api.cache(true)
  return {presets: ['babel-preset-expo'], plugins: [keepFields, 'babel-plugin-transform-typescript-metadata']}
}
