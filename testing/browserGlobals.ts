// Metro gives every bundle a `process.env`, and the toolkit's packages read it while they load.
Object.assign(globalThis, { process: globalThis.process ?? { env: { NODE_ENV: 'development' } } });
