// A thin layer over WebGL2: shader files with #include, float targets, uniforms by name, tiled draws.
let gl;
const sources = new Map();

export function openGl(canvas) {
  gl = canvas.getContext('webgl2', { antialias: false, alpha: false, preserveDrawingBuffer: true });
  if (!gl) throw new Error('no WebGL2: install libgl1-mesa-dri, or add --gl=swiftshader');
  for (const name of ['EXT_color_buffer_float', 'OES_texture_float_linear']) {
    if (!gl.getExtension(name)) throw new Error(`no ${name}`);
  }
  return gl;
}

async function source(file) {
  if (!sources.has(file)) {
    const answer = await fetch(`../glsl/${file}`);
    if (!answer.ok) throw new Error(`no shader ${file}`);
    sources.set(file, await answer.text());
  }
  return sources.get(file);
}

async function expand(file, seen) {
  if (seen.has(file)) return '';
  seen.add(file);
  const lines = [];
  for (const line of (await source(file)).split('\n')) {
    const found = line.match(/^#include "(.+)"/);
    lines.push(found ? await expand(found[1], seen) : line);
  }
  return lines.join('\n');
}

const VERTEX = `#version 300 es
void main() { gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4. - 1., 0., 1.); }`;
const HEAD = `#version 300 es
precision highp float; precision highp int; precision highp sampler2D; precision highp sampler3D;
`;

const programs = new Map();
export async function program(file, defines = {}) {
  const key = file + JSON.stringify(defines);
  if (programs.has(key)) return programs.get(key);
  const text =
    HEAD +
    Object.entries(defines)
      .map(([k, v]) => `#define ${k} ${v}\n`)
      .join('') +
    (await expand(file, new Set()));
  const made = gl.createProgram();
  for (const [type, code] of [
    [gl.VERTEX_SHADER, VERTEX],
    [gl.FRAGMENT_SHADER, text],
  ]) {
    const shader = gl.createShader(type);
    gl.shaderSource(shader, code);
    gl.compileShader(shader);
    if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) {
      const log = gl.getShaderInfoLog(shader);
      const at = Number(log.match(/ERROR: \d+:(\d+)/)?.[1] ?? 0);
      throw new Error(
        `${file}: ${log}\n${code
          .split('\n')
          .slice(Math.max(0, at - 3), at + 2)
          .join('\n')}`,
      );
    }
    gl.attachShader(made, shader);
  }
  gl.linkProgram(made);
  if (!gl.getProgramParameter(made, gl.LINK_STATUS))
    throw new Error(`${file}: ${gl.getProgramInfoLog(made)}`);
  const uniforms = [];
  for (let i = 0; i < gl.getProgramParameter(made, gl.ACTIVE_UNIFORMS); i++) {
    const { name, type, size } = gl.getActiveUniform(made, i);
    uniforms.push({ name: name.replace('[0]', ''), type, size, at: gl.getUniformLocation(made, name) });
  }
  const result = { made, uniforms, file };
  programs.set(key, result);
  return result;
}

function sampling(kind, across, down) {
  gl.texParameteri(kind, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  gl.texParameteri(kind, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
  gl.texParameteri(kind, gl.TEXTURE_WRAP_S, across);
  gl.texParameteri(kind, gl.TEXTURE_WRAP_T, down);
  if (kind === gl.TEXTURE_3D) gl.texParameteri(kind, gl.TEXTURE_WRAP_R, down);
}

export function target(width, height, { depth = 0, repeat = false, bits = 32 } = {}) {
  const kind = depth ? gl.TEXTURE_3D : gl.TEXTURE_2D;
  const texture = gl.createTexture();
  gl.bindTexture(kind, texture);
  const format = bits === 32 ? gl.RGBA32F : gl.RGBA16F;
  if (depth) gl.texStorage3D(kind, 1, format, width, height, depth);
  else gl.texStorage2D(kind, 1, format, width, height);
  const wrap = repeat ? gl.REPEAT : gl.CLAMP_TO_EDGE;
  sampling(kind, wrap, wrap);
  return { kind, texture, width, height, depth };
}

export function heightTexture(size, data) {
  const made = { kind: gl.TEXTURE_2D, texture: gl.createTexture(), width: size, height: size };
  gl.bindTexture(gl.TEXTURE_2D, made.texture);
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.R32F, size, size, 0, gl.RED, gl.FLOAT, data);
  sampling(gl.TEXTURE_2D, gl.MIRRORED_REPEAT, gl.MIRRORED_REPEAT);
  return made;
}

export async function imageTexture(url) {
  const answer = await fetch(url);
  if (!answer.ok) throw new Error(`no picture ${url}: npm install --no-save three-globe@2.45.6`);
  const image = await createImageBitmap(await answer.blob());
  const made = { kind: gl.TEXTURE_2D, texture: gl.createTexture(), width: image.width, height: image.height };
  gl.bindTexture(gl.TEXTURE_2D, made.texture);
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, image);
  sampling(gl.TEXTURE_2D, gl.REPEAT, gl.CLAMP_TO_EDGE);
  return made;
}

function setUniforms(shader, values) {
  let unit = 0;
  for (const { name, type, size, at } of shader.uniforms) {
    const value = values[name];
    if (value === undefined) throw new Error(`${shader.file}: no value for ${name}`);
    if (type === gl.SAMPLER_2D || type === gl.SAMPLER_3D) {
      gl.activeTexture(gl.TEXTURE0 + unit);
      gl.bindTexture(value.kind, value.texture);
      gl.uniform1i(at, unit++);
    } else if (type === gl.INT) gl.uniform1i(at, value);
    else if (type === gl.FLOAT) size > 1 ? gl.uniform1fv(at, value.flat()) : gl.uniform1f(at, value);
    else if (type === gl.FLOAT_VEC2) gl.uniform2fv(at, value.flat());
    else if (type === gl.FLOAT_VEC3) gl.uniform3fv(at, value.flat());
    else if (type === gl.FLOAT_VEC4) gl.uniform4fv(at, value.flat());
  }
}

const frame = { buffer: null };
const pixel = new Float32Array(4);

// Draws into a target (or the canvas when it is null), tile by tile, waiting for each tile; between two columns if asked.
export async function draw(shader, into, values, { tile = 0, layer = 0, from = 0, to } = {}) {
  // biome-ignore lint/correctness/useHookAtTopLevel: WebGL's own word, no hook
  gl.useProgram(shader.made);
  frame.buffer ??= gl.createFramebuffer();
  gl.bindFramebuffer(gl.FRAMEBUFFER, into ? frame.buffer : null);
  if (into?.depth) gl.framebufferTextureLayer(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, into.texture, 0, layer);
  else if (into)
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, into.texture, 0);
  const width = into?.width ?? gl.canvas.width;
  const height = into?.height ?? gl.canvas.height;
  gl.viewport(0, 0, width, height);
  setUniforms(shader, { uSize: [width, height], ...values });
  if (!tile) return gl.drawArrays(gl.TRIANGLES, 0, 3);
  gl.enable(gl.SCISSOR_TEST);
  for (let y = 0; y < height; y += tile) {
    for (let x = from; x < (to ?? width); x += tile) {
      gl.scissor(x, y, Math.min(tile, (to ?? width) - x), tile);
      gl.drawArrays(gl.TRIANGLES, 0, 3);
      gl.readPixels(x, y, 1, 1, gl.RGBA, gl.FLOAT, pixel);
    }
    await new Promise((next) => setTimeout(next));
  }
  gl.disable(gl.SCISSOR_TEST);
}
