/** The graphics card without the client: a program, its meshes and its textures. */

export class BareGpu {
	readonly gl: WebGL2RenderingContext;

	constructor(width: number, height: number) {
		const canvas = document.createElement('canvas');
		Object.assign(canvas, { width, height });
		// As shows have it.
		const gl = canvas.getContext('webgl2', { stencil: true });
		if (!gl) throw new Error('There is no GPU context here.');
		this.gl = gl;
	}

	/** The first attribute has three numbers in the vertices, the second one two. */
	program(vertexShader: string, fragmentShader: string, vertices: Float32Array) {
		const { gl } = this;
		const program = gl.createProgram();
		for (const [type, source] of [
			[gl.VERTEX_SHADER, vertexShader],
			[gl.FRAGMENT_SHADER, fragmentShader],
		] as const) {
			const shader = gl.createShader(type)!;
			gl.shaderSource(shader, source);
			gl.compileShader(shader);
			gl.attachShader(program, shader);
		}
		gl.linkProgram(program);
		gl.useProgram(program);
		const array = gl.createVertexArray();
		gl.bindVertexArray(array);
		gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
		gl.bufferData(gl.ARRAY_BUFFER, vertices, gl.STATIC_DRAW);
		for (const [name, size, offset] of [
			['a_position', 3, 0],
			['a_texCoord', 2, 12],
		] as const) {
			const place = gl.getAttribLocation(program, name);
			gl.enableVertexAttribArray(place);
			gl.vertexAttribPointer(place, size, gl.FLOAT, false, 20, offset);
		}
		return { program, array, at: (name: string) => gl.getUniformLocation(program, name) };
	}

	texture(picture: TexImageSource): WebGLTexture {
		const { gl } = this;
		const texture = gl.createTexture();
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, picture);
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
		return texture;
	}
}

/** Drawing is only noted down until somebody wants to see it. */
export function finish(gl: WebGL2RenderingContext): void {
	gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
}

/** x, y, z and the place in the texture of each corner. */
export const wholeCanvas = new Float32Array(
	[
		[-1, -1, 0, 0, 1],
		[1, -1, 0, 1, 1],
		[-1, 1, 0, 0, 0],
		[1, 1, 0, 1, 0],
	].flat(),
);

export const flatVertexShader = `#version 300 es
in vec4 a_position;
in vec2 a_texCoord;
out vec2 place;
void main() {
	gl_Position = a_position;
	place = a_texCoord;
}`;

export const pictureShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
in vec2 place;
out vec4 color;
void main() {
	color = texture(picture, place);
}`;
