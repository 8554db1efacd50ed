/** How a student may answer in a response frame. */
export type ToolType = "camera" | "video" | "drawAndRecord" | "upload" | "voice" | "text";

interface ToolTypeDetails {
  /** Filled by the even-odd rule, in a box of 64 by 64. */
  svgPath: string;
  /** Stands in a frame that offers only this tool. */
  label: string;
}

const SEVERAL_TOOLS_LABEL = "Click here to add your response";

export const toolTypeDetails: Record<ToolType, ToolTypeDetails> = {
  camera: {
    svgPath:
      "M13 17h6l4-6a4 4 0 0 1 3.3-1.8h11.4A4 4 0 0 1 41 11l4 6h6a8 8 0 0 1 8 8v21a8 8 0 0 1-8 8H13a8 8 0 0 1-8-8V25a8 8 0 0 1 8-8ZM32 21a13.5 13.5 0 1 0 0 27a13.5 13.5 0 1 0 0-27ZM32 27a7.5 7.5 0 1 1 0 15a7.5 7.5 0 1 1 0-15Z",
    label: "Click here to add a photo",
  },
  video: {
    svgPath:
      "M12 14h24a8 8 0 0 1 8 8v20a8 8 0 0 1-8 8H12a8 8 0 0 1-8-8V22a8 8 0 0 1 8-8ZM48 28 57.5 21.2A1.6 1.6 0 0 1 60 22.5V41.5A1.6 1.6 0 0 1 57.5 42.8L48 36Z",
    label: "Click here to add a video",
  },
  drawAndRecord: {
    svgPath:
      "M7 57 11 42.5 21.5 53ZM14 39.5 41.5 12a7 7 0 0 1 10 0l.5.5a7 7 0 0 1 0 10L24.5 50ZM48 39a9.5 9.5 0 1 1 0 19a9.5 9.5 0 1 1 0-19Z",
    label: "Click here to draw and record",
  },
  upload: {
    svgPath:
      "M32 5 48.5 21.5 44.2 25.8 35 16.6V42H29V16.6L19.8 25.8 15.5 21.5ZM7 39h6.5v7a5.5 5.5 0 0 0 5.5 5.5h26a5.5 5.5 0 0 0 5.5-5.5v-7H57v7a12 12 0 0 1-12 12H19a12 12 0 0 1-12-12Z",
    label: "Click here to upload a file",
  },
  voice: {
    svgPath:
      "M32 5a10 10 0 0 1 10 10v13a10 10 0 0 1-20 0V15a10 10 0 0 1 10-10ZM12 28h6a14 14 0 0 0 28 0h6a20 20 0 0 1-17 19.8V54h8v6H21v-6h8v-6.2A20 20 0 0 1 12 28Z",
    label: "Click here to record your voice",
  },
  text: {
    svgPath: "M10 9h44v13h-7v-6H36v32h7v7H21v-7h7V16H17v6h-7Z",
    label: "Click here to add a label",
  },
};

/** What a frame without instructions of its own says. */
export function defaultFrameLabel(toolTypes: readonly ToolType[] = []): string {
  return (toolTypes.length === 1 && toolTypeDetails[toolTypes[0]]?.label) || SEVERAL_TOOLS_LABEL;
}
