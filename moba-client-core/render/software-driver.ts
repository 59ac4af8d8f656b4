const SOFTWARE_RENDERERS = /swiftshader|llvmpipe|softpipe|software|basic render/i;

/** Whether there is no graphics card, so that the processor draws every pixel. */
export function isSoftwareDriver(context: WebGLRenderingContext | WebGL2RenderingContext): boolean {
  const info = context.getExtension('WEBGL_debug_renderer_info');
  return SOFTWARE_RENDERERS.test(
    String(context.getParameter(info ? info.UNMASKED_RENDERER_WEBGL : context.RENDERER)),
  );
}
