// The space pictures: shader, texture files (from node_modules) and grade of each.
export const cosmos = {
  'black-hole': { shader: 'black-hole.glsl', grade: { exposure: 0.9, bloom: 0.2 } },
  'earth-dawn': {
    shader: 'earth-dawn.glsl',
    haze: 1,
    images: {
      uDay: 'three-globe/example/img/earth-blue-marble.jpg',
      uNight: 'three-globe/example/img/earth-night.jpg',
      uRelief: 'three-globe/example/img/earth-topology.png',
      uSea: 'three-globe/example/img/earth-water.png',
    },
    uniforms: { uOver: [30, 42, 0], uSunAt: [9, 0.006] },
    grade: { exposure: 1.35, bloom: 0.14 },
  },
  'mars-sunset': { shader: 'mars-sunset.glsl', grade: { exposure: 1.2, bloom: 0.12, saturation: 1.4 } },
  'milky-way': { shader: 'milky-way.glsl', grade: { exposure: 1.5, bloom: 0.08 } },
  nebula: { shader: 'nebula.glsl', grade: { exposure: 1.6, bloom: 0.12 } },
  'orion-eso': {
    shader: 'orion.glsl',
    grade: { exposure: 1.15, bloom: 0.16, saturation: 1.35 },
    uniforms: {
      uInner: [1, 0.62, 0.4],
      uMiddle: [0.95, 0.3, 0.3],
      uOuter: [0.4, 0.1, 0.2],
      uWisp: [0.4, 0.52, 0.9],
      uForm: [0.21, 0.9, 0.45, 0.9],
    },
  },
  'orion-nebula': {
    shader: 'orion.glsl',
    grade: { exposure: 1, bloom: 0.18, saturation: 1.35 },
    uniforms: {
      uInner: [1, 0.7, 0.34],
      uMiddle: [0.1, 0.52, 0.56],
      uOuter: [0.2, 0.13, 0.5],
      uWisp: [1, 0.46, 0.3],
      uForm: [3.1, 0.8, 0.5, 1],
    },
  },
  'ring-galaxy': { shader: 'ring-galaxy.glsl', grade: { exposure: 0.9, bloom: 0.12 } },
  'solar-eclipse': { shader: 'solar-eclipse.glsl', grade: { exposure: 0.8, bloom: 0.14 } },
  'spiral-galaxy': { shader: 'spiral-galaxy.glsl', grade: { exposure: 0.8, bloom: 0.12 } },
};
